import { createReadStream } from 'node:fs';
import { stat } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { extname } from 'node:path';
import { pipeline } from 'node:stream/promises';

/** An answer that tells of a failure. */
export class ApiFailure extends Error {
  constructor(
    readonly status: number,
    message: string,
    readonly code?: number,
    readonly headers: Record<string, string> = {},
  ) {
    super(message);
  }
}

/** An answer with headers of its own; every other value that an endpoint gives is sent as plain JSON. */
export class Answer {
  constructor(
    readonly body: unknown,
    readonly headers: Record<string, string>,
  ) {}
}

/** An answer that the app may keep for an hour. */
export const keptForAnHour = (body: unknown) => new Answer(body, { 'Cache-Control': 'max-age=3600' });

/** The whole address that was asked for, as the caller knows it. */
export function addressOf({ headers, url = '' }: IncomingMessage): URL {
  const [scheme = ''] = String(headers['x-forwarded-proto'] ?? 'http').split(',');
  const host = headers.host || 'localhost';
  const address = `${scheme}://${host}${url}`;
  const isSound = /^https?$/.test(scheme) && /^([\w.-]+|\[[\da-f:.]+\])(:\d+)?$/i.test(host) && url.startsWith('/');
  if (!isSound || !URL.canParse(address)) throw new ApiFailure(400, `"${address}" is no address of a server.`);
  return new URL(address);
}

const localNames = /^(localhost|.+\.localhost|127(\.\d+){3}|\[::1\])$/;

/** Lets the app and other pages of this machine call, and see the answer. Sites that are open beside them may not. */
export function checkCaller({ headers }: IncomingMessage, response: ServerResponse): void {
  const { origin } = headers;
  response.setHeader('Vary', 'Origin');
  response.setHeader('Cross-Origin-Resource-Policy', 'cross-origin');
  if (origin === undefined) return;
  const caller = URL.canParse(origin) ? new URL(origin) : undefined;
  if (!caller || (caller.host !== headers.host && !localNames.test(caller.hostname))) {
    throw new ApiFailure(403, `Pages of "${origin}" may not call this server.`);
  }
  response.setHeader('Access-Control-Allow-Origin', origin);
  response.setHeader('Access-Control-Allow-Methods', 'GET, POST, DELETE, OPTIONS');
  response.setHeader('Access-Control-Allow-Headers', headers['access-control-request-headers'] ?? '*');
  response.setHeader('Access-Control-Expose-Headers', 'retry-after, content-length, content-range');
}

export function sendJson(response: ServerResponse, status: number, body: unknown, headers = {}): void {
  response.writeHead(status, { 'Content-Type': 'application/json; charset=utf-8', ...headers });
  response.end(JSON.stringify(body ?? null));
}

const types: Record<string, string> = {
  '.gif': 'image/gif',
  '.heic': 'image/heic',
  '.jpeg': 'image/jpeg',
  '.jpg': 'image/jpeg',
  '.m4a': 'audio/mp4',
  '.mov': 'video/quicktime',
  '.mp4': 'video/mp4',
  '.png': 'image/png',
  '.webm': 'video/webm',
  '.webp': 'image/webp',
  '.zip': 'application/zip',
};

const sizeOf = async (path: string): Promise<number> => {
  const found = await stat(path).catch(() => undefined);
  if (!found?.isFile()) throw new ApiFailure(404, 'There is no such file.');
  return found.size;
};

/** Sends a file, or the range of it that was asked for. */
export async function sendFile(request: IncomingMessage, response: ServerResponse, path: string): Promise<void> {
  const size = await sizeOf(path);
  const range = /^bytes=(\d*)-(\d*)$/.exec(request.headers.range ?? '');
  const [start, end] = range ? rangeOf(range[1] ?? '', range[2] ?? '', size) : [0, size - 1];
  if (range && start > end) {
    response.writeHead(416, { 'Content-Range': `bytes */${size}` }).end();
    return;
  }
  response.writeHead(range ? 206 : 200, {
    'Content-Type': types[extname(path).toLowerCase()] ?? 'application/octet-stream',
    'Content-Length': end - start + 1,
    'Accept-Ranges': 'bytes',
    'Cache-Control': 'max-age=3600',
    ...(range && { 'Content-Range': `bytes ${start}-${end}/${size}` }),
  });
  if (request.method === 'HEAD' || size === 0) {
    response.end();
    return;
  }
  // A player often ends a transfer in the middle.
  await pipeline(createReadStream(path, { start, end }), response).catch(() => undefined);
}

/** First and last byte of "from-to", "from-" or "-count". */
function rangeOf(from: string, to: string, size: number): [number, number] {
  if (from === '') return to === '' ? [0, size - 1] : [Math.max(0, size - Number(to)), size - 1];
  return [Number(from), to === '' ? size - 1 : Math.min(Number(to), size - 1)];
}

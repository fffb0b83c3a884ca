import { createHash, randomUUID } from 'node:crypto';
import { createWriteStream } from 'node:fs';
import { rm } from 'node:fs/promises';
import type { IncomingMessage } from 'node:http';
import { join } from 'node:path';
import { Transform } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import { Busboy } from '@fastify/busboy';
import { ApiFailure } from './http.ts';
import { incomingFolder } from './storage.ts';

/** A file of a form. It lies at `path` until the request has been answered; who wants to keep it moves it. */
interface FilePart {
  name: string;
  file: string;
  type: string;
  size: number;
  sha1: string;
  path: string;
}

/** One part of a form: a value or a file. */
export type BodyPart = { name: string; value: string } | FilePart;

const textLimit = 16 * 2 ** 20;

/** Reads a request whole. Files go to the disk while they come in, so their size doesn't matter. */
export async function readBody(request: IncomingMessage): Promise<{ body: unknown; form: BodyPart[] }> {
  const type = request.headers['content-type'] ?? '';
  if (type.startsWith('multipart/form-data')) {
    const form = await readForm(request, type);
    return { form, body: form.map((part) => ('path' in part ? { ...part, path: undefined } : part)) };
  }
  const chunks: Buffer[] = [];
  let size = 0;
  for await (const chunk of request) {
    size += chunk.length;
    if (size > textLimit) throw new ApiFailure(413, 'The body is too large.');
    chunks.push(chunk);
  }
  const text = Buffer.concat(chunks).toString();
  try {
    return { body: text === '' ? undefined : JSON.parse(text), form: [] };
  } catch {
    return { body: text, form: [] };
  }
}

const unreadable = (error: unknown) => new ApiFailure(400, `The form can't be read: ${error}`);

/** Refuses a form whose boundary is missing or too long. */
function newReader(type: string) {
  try {
    return new Busboy({ headers: { 'content-type': type } });
  } catch (error) {
    throw unreadable(error);
  }
}

async function readForm(request: IncomingMessage, type: string): Promise<BodyPart[]> {
  const folder = await incomingFolder();
  const parts: BodyPart[] = [];
  const files: Promise<void>[] = [];
  const broken = new AbortController();
  const reader = newReader(type);
  reader.on('field', (name, value) => void parts.push({ name, value }));
  reader.on('file', (name, content, file, _encoding, type) => {
    const part = { name, file, type, size: 0, sha1: '', path: join(folder, randomUUID()) };
    parts.push(part);
    const hash = createHash('sha1');
    const measure = new Transform({
      transform(chunk: Buffer, _encoding, done) {
        part.size += chunk.length;
        hash.update(chunk);
        done(null, chunk);
      },
    });
    const written = pipeline(content, measure, createWriteStream(part.path), broken).then(() => {
      part.sha1 = hash.digest('hex');
    });
    written.catch(() => undefined);
    files.push(written);
  });
  try {
    await pipeline(request, reader);
    await Promise.all(files);
    return parts;
  } catch (error) {
    // A file that was cut off in the middle would never end by itself.
    broken.abort();
    await Promise.allSettled(files);
    await removeFiles(parts);
    throw unreadable(error);
  }
}

/** Takes away what nobody has moved. */
export async function removeFiles(form: readonly BodyPart[]): Promise<void> {
  await Promise.all(form.map((part) => 'path' in part && rm(part.path, { force: true })));
}

import { createHash } from 'node:crypto';
import type { IncomingMessage } from 'node:http';
import { Readable } from 'node:stream';

/** One part of a form: a value, or a file with its bytes. */
export type BodyPart =
  | { name: string; value: string }
  | { name: string; file: string; type: string; size: number; sha1: string; bytes: Buffer };

/** Reads a request whole. The form of a log entry tells of its files without their bytes. */
export async function readBody(request: IncomingMessage): Promise<{ body: unknown; form: BodyPart[] }> {
  const type = request.headers['content-type'] ?? '';
  if (type.startsWith('multipart/form-data')) {
    const form = await readForm(request, type);
    return { form, body: form.map((part) => ('bytes' in part ? { ...part, bytes: undefined } : part)) };
  }
  const chunks: Buffer[] = [];
  for await (const chunk of request) chunks.push(chunk as Buffer);
  const text = Buffer.concat(chunks).toString();
  try {
    return { body: text === '' ? undefined : JSON.parse(text), form: [] };
  } catch {
    return { body: text, form: [] };
  }
}

async function readForm(request: IncomingMessage, type: string): Promise<BodyPart[]> {
  const stream = Readable.toWeb(request) as ReadableStream<Uint8Array>;
  const parts: BodyPart[] = [];
  for (const [name, value] of await new Response(stream, { headers: { 'content-type': type } }).formData()) {
    if (typeof value === 'string') {
      parts.push({ name, value });
      continue;
    }
    const bytes = Buffer.from(await value.arrayBuffer());
    const sha1 = createHash('sha1').update(bytes).digest('hex');
    parts.push({ name, file: value.name, type: value.type, size: bytes.length, sha1, bytes });
  }
  return parts;
}

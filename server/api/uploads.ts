import { randomUUID } from 'node:crypto';
import { rename } from 'node:fs/promises';
import { join } from 'node:path';
import type { Call, Endpoint } from '../call.ts';
import { ApiFailure } from '../http.ts';
import type { StoredPicture } from '../pictures/drawing.ts';
import { uploadsFolder } from '../storage.ts';

/** The SHA-1 of the file and its extension. */
const keyPattern = /^[0-9a-f]{40}(\.[A-Za-z0-9]{1,10})?$/;

/** Credentials that were given out and not used yet, with the key that each is for. */
const credentials = new Map<string, string>();

function giveCredential({ query, origin }: Call) {
  const key = query.get('cropped_image_hash') ?? '';
  if (!keyPattern.test(key)) throw new ApiFailure(400, 'cropped_image_hash: a SHA-1 with an extension expected');
  const credential = randomUUID();
  credentials.set(credential, key);
  return { upload_host: `${origin}/upload`, key, credential };
}

async function takeFile({ form }: Call): Promise<void> {
  const values = Object.fromEntries(form.map((part) => [part.name, 'value' in part ? part.value : '']));
  const file = form.find((part) => 'path' in part);
  const { key = '', credential = '' } = values;
  if (credentials.get(credential) !== key) throw new ApiFailure(403, 'This credential is not for this file.');
  if (!file || !key.startsWith(file.sha1)) throw new ApiFailure(400, 'The file is not the one that was announced.');
  credentials.delete(credential);
  await rename(file.path, join(await uploadsFolder(), key));
}

/** Where an uploaded file lies. */
export async function uploadedFile(key: string): Promise<string> {
  if (!keyPattern.test(key)) throw new ApiFailure(400, `"${key}" is no key of an uploaded file.`);
  return join(await uploadsFolder(), key);
}

export const uploadedPicture = (key: string): StoredPicture => ({
  path: `uploads/${key}`,
  file: () => uploadedFile(key),
});

export const uploads: Record<string, Endpoint> = {
  'GET /app_token/v2': giveCredential,
  'POST /upload': takeFile,
};

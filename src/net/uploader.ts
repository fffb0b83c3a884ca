import { appLog } from '../common/logger';
import { LruMap } from '../common/lru-map';
import { record, required, text } from '../common/record';
import { digests } from '../platform/digests';
import { sendHttp } from '../platform/http';
import { UploadFailedException } from './errors';
import { apiGet } from './request';

/** The object store's address, the key that the file gets there, and the form fields that the store asks for. */
const credential = {
  read(answer: unknown) {
    const { host, key } = record({ host: required('upload_host', text), key: required('key', text) }).read(answer);
    const { upload_host: _, ...fields } = answer as Record<string, unknown>;
    return { host, key, fields };
  },
};

/** Keys of the files sent last, by their digest. */
const recent = new LruMap<string, string>(10);

const extensionOf = (name: string): string => /.(\.[^./]*)$/.exec(name)?.[1] ?? '';

/** Puts a file into the backend's store and gives the key that requests name it by. */
export async function uploadFile(file: File, { signal }: { signal?: AbortSignal | undefined } = {}): Promise<string> {
  const hash = await digests.digest('sha1', file);
  const known = recent.get(hash);
  if (known !== undefined) return known;
  const query = { cropped_image_hash: hash + extensionOf(file.name) };
  const { host, key, fields } = await apiGet('/app_token/v2', credential, { query, attempts: 3, signal });
  const form = new FormData();
  for (const [name, value] of Object.entries(fields)) form.append(name, String(value));
  form.append('file', file);
  await sendHttp({ method: 'POST', url: host, body: form, signal });
  recent.set(hash, key);
  return key;
}

/** Uploads the photo of a job. A failure becomes the error by which pages know that the photo never arrived. */
export async function uploadDrawImage(file: File, signal?: AbortSignal): Promise<string> {
  try {
    return await uploadFile(file, { signal });
  } catch (failure) {
    if (signal?.aborted) throw failure;
    appLog(`upload::${failure}`);
    throw new UploadFailedException(failure);
  }
}

import { join, normalize } from 'node:path';
import { type Call, type Endpoint, handled } from '../call.ts';
import { sendFile } from '../http.ts';
import { mediaFolder } from '../storage.ts';

async function sendMedia({ params: [path = ''], request, response }: Call) {
  // A path that starts at the root can't lead out of the folder.
  await sendFile(request, response, join(mediaFolder, normalize(`/${path}`)));
  return handled;
}

export const media: Record<string, Endpoint> = { 'GET /media/**': sendMedia };

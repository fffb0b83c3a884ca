import { failed, type LoadState, loaded, loadedValue, loading } from '../../common/load-state';
import { appLogWarning } from '../../common/logger';
import { type ReadonlySignal, signal } from '../../common/signals';
import type { AIProfile } from '../../net/api/answers';
import { createAiProfile, deleteAiProfile, fetchAiProfiles } from '../../net/api/users';
import { uploadFile } from '../../net/uploader';
import { files, type Path } from '../../platform/files';
import { removeFaces } from './faces';

const state = signal<LoadState<readonly AIProfile[]>>(loading);
let load: AbortController | undefined;

/** The persons of whom portraits can be drawn; the backend's own stand last. */
export const aiProfiles: ReadonlySignal<LoadState<readonly AIProfile[]>> = state;

export const knownProfiles = (): readonly AIProfile[] => loadedValue(state.peek()) ?? [];

export async function reloadProfiles(): Promise<void> {
  load?.abort();
  load = new AbortController();
  const { signal } = load;
  state.value = loading;
  const found = await fetchAiProfiles(signal).then(loaded, (error) => {
    appLogWarning('The profiles were not loaded', error);
    return failed(error);
  });
  if (!signal.aborted) state.value = found;
}

/** Asks for them once, and again after a failure. */
export function loadProfiles(): void {
  if (!load || state.peek().kind === 'failed') void reloadProfiles();
}

/** Has the backend learn a face. Gives the profile's id. */
export async function addProfile(
  gender: AIProfile['gender'],
  faces: readonly Path[],
  signal: AbortSignal,
): Promise<string> {
  const keys = await Promise.all(faces.map(async (path) => uploadFile(await files.open(path), { signal })));
  // A photo that was given twice teaches nothing new.
  const id = await createAiProfile(gender, [...new Set(keys)]);
  // Asked for and then cancelled: nobody would know of it.
  if (signal.aborted) await deleteAiProfile(id);
  signal.throwIfAborted();
  const [coverUrl = '', ...others] = faces;
  state.value = loaded([{ id, gender, coverUrl, isDemo: false }, ...knownProfiles()]);
  await removeFaces(others);
  return id;
}

export async function removeProfile(id: string): Promise<void> {
  await deleteAiProfile(id);
  state.value = loaded(knownProfiles().filter((profile) => profile.id !== id));
}

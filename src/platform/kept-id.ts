import { digests } from './digests';
import { preferences } from './preferences';

/** The id that a stand-in goes by: made once and kept. */
export async function keptId(name: string): Promise<string> {
  await preferences.load();
  const key = `stand_in_${name}`;
  const known = preferences.getText(key);
  if (known) return known;
  const id = digests.uuid();
  await preferences.set(key, id);
  return id;
}

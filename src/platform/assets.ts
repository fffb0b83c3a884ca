/** Reads a file that comes with the app, such as "assets/config/home.json". */
export async function openAsset(path: string): Promise<Blob> {
  const answer = await fetch(`/${path}`);
  if (!answer.ok) throw new Error(`The app has no file "${path}".`);
  return answer.blob();
}

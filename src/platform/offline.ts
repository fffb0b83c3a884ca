/** Lets the built app open without a network from now on. */
export async function keepAppOnDevice(): Promise<void> {
  if (import.meta.env.PROD) await navigator.serviceWorker.register('/offline.js');
}

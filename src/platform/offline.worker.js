// Keeps the app itself on the device, so that it opens without a network. What the app asks of its backend passes by.
// The build writes two lines before this: its name, `build`, and `files`, each address with the digest of its content.

const anyForm = { ignoreSearch: true, ignoreVary: true };

addEventListener('install', (event) => {
  // A page that runs goes on with its own scripts, which have other names than the new ones.
  skipWaiting();
  event.waitUntil(keepFiles());
});

addEventListener('activate', (event) => {
  event.waitUntil(Promise.all([clients.claim(), forgetOldBuilds()]));
});

addEventListener('fetch', (event) => {
  const { request } = event;
  const { origin, pathname } = new URL(request.url);
  const isOwn = origin === location.origin;
  if (request.method !== 'GET' || request.headers.has('range')) return;
  if (request.mode === 'navigate') event.respondWith(newest(request, '/'));
  else if (isOwn && pathname.startsWith('/app/')) event.respondWith(unchanging(request));
  else if (isOwn && pathname in files) event.respondWith(newest(request, pathname));
  else if (request.destination === 'image') event.respondWith(seenBefore(request));
});

addEventListener('notificationclick', (event) => {
  const { notification } = event;
  notification.close();
  event.waitUntil(openMessage(notification.data));
});

/** Brings the open app to the front with the message that was tapped, or opens it. */
async function openMessage(data) {
  const windows = await clients.matchAll({ type: 'window', includeUncontrolled: true });
  const app = windows.find(({ frameType }) => frameType !== 'nested');
  if (!app) return clients.openWindow(`/#message?${new URLSearchParams(data)}`);
  app.postMessage(data);
  await app.focus();
}

/** All or nothing: a file that belongs to another build has another digest, and the next start tries again. */
async function keepFiles() {
  const requests = Object.entries(files).map(
    ([address, integrity]) => new Request(address, { integrity, cache: 'no-cache', priority: 'low' }),
  );
  const cache = await caches.open(build);
  try {
    await cache.addAll(requests);
  } catch (error) {
    // Left there, it would later pass for the build before the next one.
    await caches.delete(build);
    throw error;
  }
}

/** The build before this one stays, for a page that still runs it. */
async function forgetOldBuilds() {
  const old = (await caches.keys()).filter((name) => name !== build);
  await Promise.all(old.slice(0, -1).map((name) => caches.delete(name)));
}

/** The server's answer, or what was kept when there is none soon. */
async function newest(request, address) {
  const answer = fetch(request);
  const patience = new Promise((resolve) => setTimeout(resolve, 3000));
  const first = await Promise.race([answer, patience]).catch(() => undefined);
  if (first && first.status < 500) return first;
  const cache = await caches.open(build);
  return (await cache.match(address, anyForm)) ?? answer;
}

/** The names of these files change with what is in them, so whichever build's will do. */
async function unchanging(request) {
  const kept = await caches.match(request, anyForm);
  if (!kept) return fetch(request);
  // A worker takes the address of its answer for its own, and some read their query there.
  return kept.url === request.url ? kept : new Response(kept.body, kept);
}

/** Without a network, a picture that the browser still has is good enough, however old. */
const seenBefore = (request) => fetch(request).catch(() => fetch(request, { cache: 'force-cache' }));

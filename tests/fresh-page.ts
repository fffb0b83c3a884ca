import { commands } from 'vitest/browser';

await commands.keepIntercepting();

// Each file of tests begins with no stored files, whatever ran before it in the same browser.
const root = await navigator.storage.getDirectory();
for await (const name of root.keys()) {
  // A database whose worker is just ending stays; its tests empty their tables.
  await root.removeEntry(name, { recursive: true }).catch(() => undefined);
}

// What an earlier test has brought into sight may have moved the page that all tests lie in.
window.frameElement?.scrollIntoView({ block: 'start' });

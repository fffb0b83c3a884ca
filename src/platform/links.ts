const schemes = ['http:', 'https:', 'mailto:', 'tel:'];

/** Opens an address outside the app; gives false for one that is not for other apps. */
export function launchLink(address: string): boolean {
  if (!URL.canParse(address) || !schemes.includes(new URL(address).protocol)) return false;
  window.open(address, '_blank', 'noopener');
  return true;
}

/** The address that has led into the app. It is read once, so that a reload doesn't follow it again. */
export function takeInitialLink(): URL | undefined {
  const link = new URL(location.href);
  // "/?log" is for developers.
  if (link.pathname === '/' && ['', '?log'].includes(link.search)) return undefined;
  history.replaceState(history.state, '', '/');
  return link;
}

const schemes = ['http:', 'https:', 'mailto:', 'tel:'];

/** Opens an address outside the app; gives false for one that is not for other apps. */
export function launchLink(address: string): boolean {
  if (!URL.canParse(address) || !schemes.includes(new URL(address).protocol)) return false;
  window.open(address, '_blank', 'noopener');
  return true;
}

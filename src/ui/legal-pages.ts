import { acceptTap } from '../common/tap';
import { launchLink } from '../platform/links';
import type { MarkupEvent } from './markup/Link';

/** Settings of the build; without them the app shows a page of its own. */
const addresses = {
  terms: import.meta.env.VITE_TERMS_URL ?? '/assets/legal/terms.html',
  privacy: import.meta.env.VITE_PRIVACY_URL ?? '/assets/legal/privacy.html',
};

/** Opens the terms of service or the privacy policy in a new window. */
export function openLegalPage(name: keyof typeof addresses): void {
  if (acceptTap()) launchLink(new URL(addresses[name], location.href).href);
}

/** Hears the links of a text: those that name a legal page open it. */
export function openLegalLink({ tag, attributes }: MarkupEvent): void {
  const name = attributes.get('href') ?? '';
  if (tag === 'a' && Object.hasOwn(addresses, name)) openLegalPage(name as keyof typeof addresses);
}

import { acceptTap } from '../common/tap';
import { texts } from '../l10n/texts';
import { appRouter, webActivityRoute } from '../navigation/routes';
import { buildSetting } from '../platform/build-settings';
import type { MarkupEvent } from './markup/Link';

/** What the local backend does with photos can be said here; what another one does, only whoever runs it knows. */
const ownPage = `assets/legal/${buildSetting('API_URL') ? 'unpublished' : 'own-computer'}.html`;

/** The addresses are settings of the build; without them the app shows a page of its own. */
const pages = {
  terms: { uri: buildSetting('TERMS_URL') || ownPage, title: 'termsOfService' },
  privacy: { uri: buildSetting('PRIVACY_URL') || ownPage, title: 'privacyPolicy' },
} as const;

/** Opens the terms of service or the privacy policy. */
export function openLegalPage(name: keyof typeof pages): void {
  const { uri, title } = pages[name];
  if (acceptTap()) void appRouter.push(webActivityRoute, { uri, title: texts.value[title] });
}

/** Hears the links of a text: those that name a legal page open it. */
export function openLegalLink({ tag, attributes }: MarkupEvent): void {
  const name = attributes.get('href') ?? '';
  if (tag === 'a' && Object.hasOwn(pages, name)) openLegalPage(name as keyof typeof pages);
}

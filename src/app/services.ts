import { homeCatalog } from '../features/catalog';
import { texts } from '../l10n/texts';
import { handInPhoneWindows } from '../services/phone-windows';

/** Starts what works for the whole app from the beginning, each as soon as its feature exists. */
export function startServices(): void {
  handInPhoneWindows();
  homeCatalog.start();
  let language = texts.peek();
  // The backend has written what home shows in the language of that moment.
  texts.subscribe((current) => {
    if (current !== language) void homeCatalog.load({ force: true });
    language = current;
  });
}

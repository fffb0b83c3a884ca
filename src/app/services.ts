import { homeCatalog } from '../features/catalog';
import { handInPhoneWindows } from '../services/phone-windows';

/** Starts what works for the whole app from the beginning, each as soon as its feature exists. */
export function startServices(): void {
  handInPhoneWindows();
  homeCatalog.start();
}

import { homeCatalog } from '../features/catalog';

/** Starts what works for the whole app from the beginning, each as soon as its feature exists. */
export function startServices(): void {
  homeCatalog.start();
}

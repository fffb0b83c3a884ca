import { appLogError } from '../../../common/logger';
import { type ReadonlySignal, signal } from '../../../common/signals';
import type { DrawModel } from '../../../data/draw-model';
import { listFavorites, setFavorite } from '../../../data/favorites';
import { homeCatalog } from '../../catalog';

const known = signal<readonly DrawModel[]>([]);

/** The templates that the user likes, as far as they are read; the one used last comes first. */
export const favorites: ReadonlySignal<readonly DrawModel[]> = known;

export async function loadFavorites(): Promise<void> {
  try {
    known.value = (await listFavorites()).map((template) => homeCatalog.templateById(template.id) ?? template);
  } catch (error) {
    appLogError('The favourites were not read', error);
  }
}

/** Adds a template to the favourites or takes it out; shown at once, whatever the disk is doing. */
export async function like(template: DrawModel, isLiked: boolean): Promise<void> {
  const others = known.peek().filter(({ id }) => id !== template.id);
  known.value = isLiked ? [template, ...others] : others;
  await setFavorite(template, isLiked).catch((error) => appLogError('A favourite was not stored', error));
  await loadFavorites();
}

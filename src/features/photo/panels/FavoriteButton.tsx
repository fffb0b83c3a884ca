import { useEffect } from 'react';
import { useValue } from '../../../common/signals';
import type { DrawModel } from '../../../data/draw-model';
import { fixedTexts } from '../../../l10n/fixed-texts';
import { haptics } from '../../../platform/haptics';
import { HeartIcon } from '../../../ui/icons';
import styles from './FavoriteButton.module.css';
import { favorites, like, loadFavorites } from './favorites';

/** The heart beside a template's name. */
export function FavoriteButton({ template }: { template: DrawModel }) {
  const isLiked = useValue(favorites).some(({ id }) => id === template.id);
  useEffect(() => void loadFavorites(), []);

  function turn(): void {
    haptics.light();
    void like(template, !isLiked);
  }

  return (
    <button className={styles.heart} aria-pressed={isLiked} aria-label={fixedTexts.favorite} onClick={turn}>
      <HeartIcon size={20} />
    </button>
  );
}

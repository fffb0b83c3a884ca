import { useEffect, useState } from 'react';
import { systemClock } from '../../../common/clock';
import styles from './WishPhraseTicker.module.css';

const phrases = [
  'pregnant 🤰🏻',
  'a son 👦🏻',
  'a daughter 👧🏻',
  'rich 💰',
  '5 million dollars 💵',
  'wealthy 🍷',
  'broke 💔',
  'into poverty 😞',
  'a pet 🦁',
  'a cute kitten 🐱',
  'a lively doggy 🐶',
  'an exciting gift! 🎁',
  'a prize 🏆',
  'a fit body 💪🏻',
  'a new journey ✈️',
  'a brand-new look ✨',
  'your own house 🏠',
  'a cozy home 🛏️',
  'arrested 🔗',
  'convicted 🤦🏻',
];

const anyPlace = () => Math.floor(Math.random() * phrases.length);

/** Never the same phrase twice in a row. */
function nextPlace(last: number): number {
  const place = anyPlace();
  if (place !== last) return place;
  return place === 0 ? 1 : place - 1;
}

/** All that the future may hold, rolling by while the crystal ball still thinks. */
export function WishPhraseTicker() {
  const [place, setPlace] = useState(anyPlace);
  useEffect(() => systemClock.every(150, () => setPlace(nextPlace)), []);
  return (
    <p className={styles.ticker} aria-hidden>
      {phrases[place]}
    </p>
  );
}

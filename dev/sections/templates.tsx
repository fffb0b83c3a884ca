/*
 * Shows the template cover card in six settings, made from two templates: a photo with several
 * covers and a video clip. A table holds the props of each card, and the component spreads them
 * into cards of one shape, three to a row.
 */
import type { ComponentProps } from 'react';
import { makeDrawModel } from '../../src/data/draw-model';
import { TemplateCoverCard } from '../../src/features/templates';
import { State } from '../State';
import { sampleClip, sampleStill } from '../samples';

const cover = (name: string) => `${location.origin}/media/covers/${name}.webp`;
/**
 * Every cover field has a different picture, so a look at the card tells which field it took.
 */
const photo = makeDrawModel({
  modelType: 1,
  originalUrl: cover('neon-rain-before'),
  compositeUrl: cover('neon-rain'),
  logoImageUrl: cover('retro-wave-logo'),
  recommendationImage: cover('golden-hour'),
  searchPageCoverImage: cover('retro-wave'),
});
const clip = makeDrawModel({ type: 2, videoUrl: sampleClip(1), videoCoverUrl: sampleStill(1) });

const grid = { display: 'grid', gridTemplateColumns: 'repeat(3, 1fr)', gap: 8 };
/**
 * The ratio is a plain number, about 0.667, which React writes without a unit, while the radius
 * becomes 12px.
 */
const box = { aspectRatio: 2 / 3, borderRadius: 12 };

/**
 * Typed by the component's own props, so a renamed or mistyped prop fails to compile here.
 */
const cards: readonly ComponentProps<typeof TemplateCoverCard>[] = [
  { template: photo },
  { template: photo, compares: true },
  { template: photo, special: 'recommendation', flags: 'hidden', isFirstOffer: true },
  { template: photo, special: 'search', hasLogo: false },
  { template: clip, flags: 'fadingIn' },
  { template: clip, alwaysMoves: true, hasOwnPlayer: true },
];

export default function Templates() {
  return (
    <State name="TemplateCoverCard: as in lists, before and after, recommended, found, a clip that takes turns, one that doesn't">
      <div style={grid}>
        {cards.map((card, place) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: they never change places
          <div key={place} style={box}>
            <TemplateCoverCard {...card} />
          </div>
        ))}
      </div>
    </State>
  );
}

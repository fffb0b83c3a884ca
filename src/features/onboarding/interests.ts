import { type Clock, systemClock } from '../../common/clock';
import type { LoadState } from '../../common/load-state';
import { type ReadonlySignal, until } from '../../common/signals';
import type { HomeConfig } from '../../data/home-config';
import type { Cover } from '../templates';

export type Interest = NonNullable<HomeConfig['introList']>[number];

const interest = (modelId: number, title: string, type: number, cover: string): Interest => ({
  modelId,
  title,
  type,
  cover: `assets/${cover}`,
  coverBlurHash: '',
});

export const coverOfInterest = ({ cover, coverBlurHash: blurHash }: Interest): Cover =>
  cover.includes('.mp4') ? { clip: cover, blurHash } : { picture: cover, blurHash };

/** For a home configuration that names none. */
export const builtInInterests: readonly Interest[] = [
  interest(204, 'Step into a watercolor', 0, 'images/interest_model_1.webp'),
  interest(207, '3D Action Figure', 0, 'images/interest_model_8.webp'),
  interest(0, 'Convert into 2D anime', 0, 'images/interest_model_3.webp'),
  interest(30005, 'Transform outfit with AI', 2, 'images/interest_model_4.webp'),
  interest(30001, 'Try magic brush strokes', 2, 'videos/interest_brush.mp4'),
  interest(20033, 'AI Kiss effect', 3, 'videos/interest_kiss.mp4'),
];

/** How long a slow network may keep the user waiting for its list. */
const patience = 3000;

type Home = LoadState<Pick<HomeConfig, 'introList'>>;

/** The interests that the home configuration names, if it is there. */
export function interestsOf(home: Home): readonly Interest[] | undefined {
  if (home.kind !== 'loaded') return undefined;
  return home.value.introList?.length ? home.value.introList : builtInInterests;
}

/** The same, as soon as it has come. */
export async function findInterests(
  content: ReadonlySignal<Home>,
  clock: Clock = systemClock,
): Promise<readonly Interest[]> {
  const waiting = new AbortController();
  const came = until(content, ({ kind }) => kind === 'loaded');
  const home = await Promise.race([came, clock.sleep(patience, waiting.signal)]).finally(() => waiting.abort());
  return (home && interestsOf(home)) ?? builtInInterests;
}

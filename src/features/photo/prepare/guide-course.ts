/** What the guide about strengths shows, by the milliseconds since it came. */
interface GuideMoment {
  /** The photo appears, and the button below the slider. */
  hasPhoto: boolean;
  hand: 'away' | 'there' | 'pressing' | 'gone';
  /** The slider's value; before that the photo is as it was. */
  strength: number | undefined;
  /** The user may go on. */
  isDone: boolean;
}

const tick = 500;
const firstTick = 3000;

export function guideAt(ms: number): GuideMoment {
  const ticks = Math.floor((ms - firstTick) / tick);
  return {
    hasPhoto: ms >= 1000,
    hand: ms < 2000 ? 'away' : ms < 2800 ? 'there' : ms < 3000 ? 'pressing' : 'gone',
    // It rests at 50 for a moment, and begins anew after 100.
    strength: ticks < 1 ? undefined : ticks < 3 ? 50 : ((ticks + 2) % 10) * 10 + 10,
    isDone: ticks >= 17,
  };
}

/** What a user sees of a running job; -1 stands for what isn't known. */
export interface ShownProgress {
  /** From 0 to 1; it never falls. */
  fraction: number;
  /** Place in the backend's queue. */
  inLine: number;
  /** It never rises. */
  secondsLeft: number;
}

/** How the shown progress goes on by itself until the next answer. */
export interface Pace {
  /** Milliseconds for a thousandth. */
  every: number;
  /** Where it waits for news. */
  limit: number;
  /** The time left counts down until the next answer, or only until the limit, or not at all. */
  time: 'runs' | 'holds' | 'stands';
}

/** The progress shown at one moment, with its pace from there on. */
export interface Course extends ShownProgress {
  /** The clock's `monotonic` time. */
  since: number;
  pace: Pace;
}

/** Works out what is shown from the time that has passed, so a page that sleeps misses nothing. */
export function shownAt({ fraction, inLine, secondsLeft, since, pace }: Course, now: number): ShownProgress {
  const { every, limit, time } = pace;
  const passed = Math.max(0, now - since);
  const untilLimit = Math.max(0, Math.round((limit - fraction) * 1000)) * every;
  const counting = { runs: passed, holds: Math.min(passed, untilLimit), stands: 0 }[time];
  const counted = Math.floor(counting / 1000);
  return {
    fraction: passed < untilLimit ? fraction + Math.floor(passed / every) / 1000 : Math.max(fraction, limit),
    inLine,
    // Zero would say that it is over.
    secondsLeft: secondsLeft > 0 ? Math.max(1, secondsLeft - counted) : secondsLeft,
  };
}

/** Takes in an answer: what is better or new in it counts, the rest stays as it is shown. */
export function follow(
  course: Course,
  answer: { process: number; inLine: number; secondsLeft: number },
  now: number,
  paceFrom: (shown: ShownProgress) => Pace,
): Course {
  const before = shownAt(course, now);
  const shown = {
    fraction: Math.min(1, Math.max(before.fraction, answer.process)),
    inLine: answer.inLine >= 0 ? answer.inLine : before.inLine,
    secondsLeft: lower(before.secondsLeft, answer.secondsLeft),
  };
  return { ...shown, since: now, pace: paceFrom(shown) };
}

/** The lower of two values, or the one that is known. */
const lower = (a: number, b: number): number => (a < 0 || b < 0 ? Math.max(a, b) : Math.min(a, b));

import { execFile } from 'node:child_process';
import { join } from 'node:path';
import { promisify } from 'node:util';
import type { Way } from './ways.ts';

/** What a clip is to show. */
export interface ClipOrder {
  /** Where the clip goes. */
  target: string;
  /** What it is made from; without any, a scene is drawn. */
  picture?: string | undefined;
  video?: string | undefined;
  /** A film of ours that only has to be given its length and sound. */
  film?: string | undefined;
  /** What its template makes of a picture or a video. */
  way?: Way | undefined;
  /** The picture is two photos side by side. */
  isPair?: boolean;
  isHd?: boolean | undefined;
  /** Takes the place of the music that is composed for each clip. */
  music?: string | undefined;
  seconds: number;
  /** What it is to show, or what is to happen in the picture. */
  sentence: string;
}

type Measure = Pick<ClipOrder, 'seconds' | 'isHd' | 'isPair'> & { from: 'photo' | 'video' | 'words' | 'film' };

/** Seconds that a clip is announced with: twice what it takes when the machine does nothing else. */
export function courseOf({ seconds, isHd, isPair, from }: Measure): { inLine: number; work: number } {
  const pace = isHd || from === 'video' ? 1.6 : 0.9;
  const work = from === 'film' ? 4 : 6 + seconds * pace + (from === 'photo' ? 4 : 0) + (isPair ? 3 : 0);
  const ahead = atOnce - freePlaces + waiting.length;
  return { inLine: 3 + Math.floor(ahead / atOnce) * work, work };
}

const run = promisify(execFile);
const script = join(import.meta.dirname, 'make-clip.ts');

/** More at once would only make each of them late. */
const atOnce = 2;
let freePlaces = atOnce;
const waiting: (() => void)[] = [];

/** Makes a clip in a process of its own, since drawing keeps a processor busy and answers must not wait for that. */
export async function makeClip(order: ClipOrder): Promise<void> {
  if (freePlaces > 0) freePlaces--;
  else await new Promise<void>((resolve) => waiting.push(resolve));
  try {
    await run(process.execPath, ['--import', 'tsx', script, JSON.stringify(order)], { cwd: import.meta.dirname });
  } finally {
    const next = waiting.shift();
    if (next) next();
    else freePlaces++;
  }
}

import { execFile } from 'node:child_process';
import { join } from 'node:path';
import { execPath } from 'node:process';
import { promisify } from 'node:util';
import { Refused } from '../pictures/refusal.ts';
import type { Making } from './making.ts';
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
  /** In which the user is told why there is no clip. */
  language?: string | undefined;
}

/** How the process ends that can't make a clip of what the user has sent. It then writes why where errors go. */
export const refusal = 3;

const run = promisify(execFile);
const script = join(import.meta.dirname, 'make-clip.ts');

/** More at once would only make each of them late. */
let freePlaces = 2;
const line: { making: Making | undefined; begin(): void }[] = [];

async function takePlace(making: Making | undefined): Promise<void> {
  if (freePlaces > 0) {
    freePlaces--;
    return;
  }
  if (making) making.ahead = line.length + 1;
  await new Promise<void>((begin) => line.push({ making, begin }));
}

function leavePlace(): void {
  const next = line.shift();
  if (!next) freePlaces++;
  next?.begin();
  for (const { making } of line) if (making?.ahead) making.ahead--;
}

/** Makes a clip in a process of its own, since drawing keeps processors busy and answers must not wait for that. */
export async function makeClip(order: ClipOrder, making?: Making): Promise<void> {
  await takePlace(making);
  making?.begin();
  try {
    const args = ['--import', 'tsx', script, JSON.stringify(order)];
    const drawing = run(execPath, args, { cwd: import.meta.dirname });
    // It writes a point for each frame.
    drawing.child.stdout?.on('data', (points: string) => making?.addFrames(points.length));
    await drawing.catch((error) => {
      throw error.code === refusal ? new Refused(error.stderr) : error;
    });
    making?.end();
  } finally {
    leavePlace();
  }
}

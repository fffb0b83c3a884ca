import process from 'node:process';
import type { Photo } from '../base/photo.ts';
import { withoutScratches } from './scratches.ts';

// A process of its own: takes the scratches from one photo, and ends.
process.once('message', (photo: Photo) => process.send?.(withoutScratches(photo), () => process.disconnect()));

import type { Picture, Size } from '../../../server/art/kit/picture.ts';
import { type Lighting, type Person, type Place, paintPerson } from '../../../server/art/people/person.ts';

export interface Moment {
  /** Degrees by which the head leans more than usual. */
  sway?: number;
  isBlinking?: boolean;
}

/** A person who moves; drawings that come again are kept. */
export function actor(person: Person, size: Size, place: Place, light: Lighting): (moment: Moment) => Promise<Picture> {
  const drawn = new Map<string, Promise<Picture>>();
  return ({ sway = 0, isBlinking = false }) => {
    const lean = (person.lean ?? 0) + Math.round(sway * 8) / 8;
    const key = `${lean} ${isBlinking}`;
    const look = isBlinking ? { ...person.look, eyes: 19 } : person.look;
    const picture = drawn.get(key) ?? paintPerson({ ...person, look, lean }, size, place, light);
    drawn.set(key, picture);
    return picture;
  };
}

/** True for the moments around a blink at the given second. */
export const blinks = (second: number, ...at: number[]) => at.some((start) => second >= start && second < start + 0.16);

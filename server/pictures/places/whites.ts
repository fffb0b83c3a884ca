import { smooth } from '../../art/kit/color.ts';
import { rings } from '../base/mesh.ts';
import { seen, shown } from '../base/seen.ts';
import { insideRings } from '../tools/faces/inside-rings.ts';
import type { People } from './frame.ts';
import { type Light, warmthOf } from './light.ts';

/**
 * People whose whites suit a warm light. A flash leaves a bluish white on pale cloth, which looks pasted in before a fire; deeper
 * blues are the cloth's own. Teeth would be yellow if they took on as much of the light as cloth does.
 */
export async function inWarmLight(people: People, light: Light, isFlashed: boolean): Promise<People> {
  const warm = warmthOf(light);
  if ((warm === 0 && !isFlashed) || !people.faces.length) return people;
  const { photo, mask, faces } = people;
  const onTeeth = (isFlashed ? 0.6 : 1) * smooth(1, 1.6, light.key[0] / light.key[2]);
  const mouths = await insideRings(photo, faces, rings.mouth);
  const data = photo.data.slice();
  for (let at = 0, to = 0; at < mask.length; at++, to += 3) {
    if ((mask[at] as number) === 0) continue;
    const mouth = mouths[at] as number;
    const [high, low] = [data[to] as number, data[to + 2] as number];
    const isCold = isFlashed && low > high;
    // Skin takes on a little of a warm light, which a flash has kept off it.
    if (isFlashed && !isCold && mouth < 0.5) data[to + 2] = low * (1 - 0.09 * warm * smooth(0, 0.3, 1 - low / high));
    if (mouth === 0 && !isCold) continue;
    const [bright, red, yellow] = seen(data, to);
    const tooth = mouth * onTeeth * smooth(0.4, 0.65, bright) * smooth(0.05, 0.025, red);
    const cold = isCold
      ? (0.25 + 0.5 * warm) * smooth(0.1, 0.07, Math.hypot(red, yellow)) * smooth(0.3, 0.6, bright)
      : 0;
    if (tooth === 0 && cold === 0) continue;
    const made = shown([
      bright * (1 - 0.03 * cold),
      red * (1 - 0.7 * cold) + 0.008 * warm * cold - 0.005 * tooth,
      yellow * (1 - cold) - 0.022 * tooth,
    ]);
    data[to] = made[0];
    data[to + 1] = made[1];
    data[to + 2] = made[2];
  }
  return { ...people, photo: { ...photo, data } };
}

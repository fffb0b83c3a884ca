import type { Ornament, ThingName } from '../../words/table.ts';
import { dot, group, line, oval, shape, soft, thin } from './svg.ts';

/** What is worn on a head; a head is drawn about 490, 450, its brow at 300. */
export const helmet = `${soft('<path fill-rule="evenodd" d="M490 20C770 20 880 230 880 450C880 690 710 830 490 830C270 830 100 690 100 450C100 230 210 20 490 20ZM500 170C320 170 230 300 230 450C230 600 330 716 500 716C670 716 770 600 770 450C770 300 680 170 500 170Z" fill="#eef1f6"/>')}<path d="M500 170C320 170 230 300 230 450C230 600 330 716 500 716C670 716 770 600 770 450C770 300 680 170 500 170Z" fill="#8fd0ff" opacity=".2"/><path d="M300 330Q360 230 470 216" stroke="#fff" stroke-width="26" stroke-linecap="round" fill="none" opacity=".75"/>`;
export const santaHat =
  soft(shape('M200 270C220 90 380 10 520 20C700 30 860 150 900 380C840 330 800 300 780 270Z', '#d8302c')) +
  soft(
    shape('M180 250C340 190 640 190 800 250V330C640 274 340 274 180 330Z', '#fbfaf6') + dot(900, 400, 62, '#fbfaf6'),
  );
export const kabuto =
  soft(
    shape('M190 330C190 120 320 10 490 10C660 10 800 120 800 330C700 290 300 290 190 330Z', '#34384f') +
      shape(
        'M170 320L90 560C150 600 200 600 246 590L262 360ZM820 320L900 540C850 580 800 590 748 580L736 350Z',
        '#a82c34',
      ) +
      shape('M180 300C340 250 650 250 810 300V352C650 306 340 306 180 352Z', '#e0b03c'),
  ) +
  thin(
    shape(
      'M490 220C380 200 270 90 262 -110C330 30 410 96 490 100C570 96 650 30 718 -110C710 90 600 200 490 220Z',
      '#ffd25a',
    ),
  );
export const visor =
  soft(
    shape(
      'M150 420C150 150 300 20 490 20C690 20 830 150 830 420V600C830 640 790 660 760 640V380C700 330 290 330 230 380V640C190 660 150 640 150 600Z',
      '#b4bfcd',
    ),
  ) + thin(shape('M470 30C420 -90 560 -170 700 -110C640 -90 560 -40 530 40Z', '#d8362c'));
export const crown =
  soft(shape('M230 240L200 20L340 120L490 -40L640 120L780 20L750 240C600 190 380 190 230 240Z', '#ffcf4a')) +
  dot(490, 130, 30, '#e0382e') +
  dot(340, 170, 22, '#3a9ae8') +
  dot(640, 170, 22, '#3a9ae8');
export const witchHat =
  soft(shape('M300 190C340 0 400 -180 560 -330C560 -200 640 0 690 190Z', '#4a3a78')) +
  soft(shape('M60 260C240 130 740 130 930 260C760 300 240 300 60 260Z', '#4a3a78')) +
  thin(shape('M292 180C400 210 590 210 698 180L706 226C590 250 400 250 284 226Z', '#f2a43e'));
export const tricorn =
  soft(shape('M90 270C160 60 340 0 490 0C660 0 840 70 900 270C740 190 240 190 90 270Z', '#2c2a38')) +
  line('M96 262C240 186 740 186 894 262', '#f2c24a', 18) +
  dot(480, 110, 40, '#f6f2ea') +
  line('M430 160L530 200M530 160L430 200', '#f6f2ea', 17);
export const chefHat =
  soft(dot(300, 40, 130, '#fbfaf6') + dot(690, 40, 130, '#fbfaf6') + dot(490, -30, 170, '#fbfaf6')) +
  soft(shape('M236 60H752L740 280Q490 220 248 280Z', '#fbfaf6')) +
  line('M340 120V210M490 110V200M640 120V210', '#d8d4cc', 12);
export const fireHelmet =
  soft(shape('M200 290C190 80 330 -10 490 -10C650 -10 790 80 780 290Z', '#d8302c')) +
  soft(
    shape(
      'M90 330C150 230 330 214 490 214C650 214 840 230 900 330C780 350 640 300 490 300C340 300 210 350 90 330Z',
      '#b82420',
    ),
  ) +
  thin(shape('M420 70H560V170Q560 220 490 240Q420 220 420 170Z', '#ffd25a')) +
  line('M490 -10V60', '#ffd25a', 22);
export const policeCap =
  soft(shape('M150 130C220 -30 760 -30 840 130C830 190 780 220 760 240H230C200 220 160 190 150 130Z', '#2c3c6e')) +
  soft(shape('M226 220Q490 170 764 220Q830 330 740 340Q490 260 250 340Q160 330 226 220Z', '#1c2236')) +
  thin(dot(490, 110, 46, '#ffd25a'));
export const nurseCap =
  soft(shape('M300 60Q490 -10 690 60L730 230Q490 150 260 230Z', '#fbfdff')) +
  shape('M490 170C420 120 430 70 466 74Q486 78 490 98Q494 78 514 74C550 70 560 120 490 170Z', '#f0708a');
export const veil =
  `<g opacity=".9">${soft(shape('M560 20C260 0 60 200 20 560C0 760 -60 900 -130 1040C20 1090 170 1040 230 900C150 640 170 300 400 150Z', '#fdfdff'))}</g>` +
  thin(
    [0, 1, 2, 3, 4, 5]
      .map((at) => dot(290 + at * 78, 176 - Math.sin((at / 5) * Math.PI) * 66, 40, at % 2 ? '#f8b8cc' : '#fff6f0'))
      .join(''),
  );

const strawHat =
  soft(shape('M270 200C270 20 370 -50 490 -50C610 -50 710 20 710 200Z', '#e8bc68')) +
  thin(shape('M266 150Q490 90 714 150V210Q490 150 266 210Z', '#d8402f')) +
  soft(oval(490, 216, 400, 62, '#f0ca7c'));
const ribbon =
  soft(
    shape(
      'M640 90C560 -30 420 -40 410 40C400 120 420 190 450 190C530 190 600 150 640 90ZM640 90C720 -30 860 -40 870 40C880 120 860 190 830 190C750 190 680 150 640 90Z',
      '#f0508a',
    ),
  ) + thin(dot(640, 92, 46, '#d83a72'));
/** Faces of animals are seen from the front, those of people from the side. */
const sunglasses = (isAnimal: boolean) => {
  const [left, right, y, r] = isAnimal ? [316, 664, 460, 150] : [478, 694, 508, 106];
  const lens = (x: number, wide: number) =>
    shape(
      `M${x - wide} ${y - r * 0.7}Q${x} ${y - r} ${x + wide} ${y - r * 0.7}Q${x + wide} ${y + r} ${x} ${y + r * 0.86}Q${x - wide} ${y + r} ${x - wide} ${y - r * 0.7}Z`,
      '#1c1e2c',
    );
  const shine = (x: number) =>
    line(`M${x - r * 0.5} ${y + r * 0.1}L${x + r * 0.1} ${y - r * 0.5}`, '#7aa0d8', r * 0.17);
  const frame = line(`M${left - r} ${y - r * 0.5}H${right + r * 0.8}`, '#1c1e2c', r * 0.26);
  return thin(frame + lens(left, r) + lens(right, isAnimal ? r : r * 0.8)) + shine(left) + shine(right);
};

/** By the ornament, or by who wears it: a cat can be a pirate. */
const wearable = {
  hat: () => strawHat,
  crown: () => crown,
  bow: () => ribbon,
  sunglasses,
  glasses: sunglasses,
  astronaut: () => group('translate(-270 -240) scale(1.55)', helmet),
  king: () => crown,
  princess: () => crown,
  santa: () => santaHat,
  witch: () => witchHat,
  pirate: () => tricorn,
  samurai: () => kabuto,
  chef: () => chefHat,
  firefighter: () => fireHelmet,
  police: () => policeCap,
  nurse: () => nurseCap,
  bride: () => veil,
} satisfies Partial<Record<Ornament | ThingName, (isAnimal: boolean) => string>>;
/** What anybody may have on, if a sentence says so. */
export type Worn = keyof typeof wearable;
export const isWorn = (name: Ornament | ThingName): name is Worn => name in wearable;

/** All that somebody has on their head. */
export const headwear = (worn: readonly Worn[] = [], isAnimal = false) =>
  worn.map((name) => wearable[name](isAnimal)).join('');
/** The same for an animal with its head at a place. */
export const onAnimal = (worn: readonly Worn[] | undefined, x: number, y: number, size = 0.24) =>
  worn?.length ? group(`translate(${x} ${y}) scale(${size}) translate(-490 -450)`, headwear(worn, true)) : '';

import type { AssetFile } from '../picture.ts';
import { pointingHand } from './pointing-hand.ts';
import { animation, box, circle, fill, gradient, group, layer, type Motion, stroke } from './shapes.ts';

const frames = 168;
const [switchX, switchY] = [630, 214];
const [isOff, isOn] = [
  [switchX - 28, switchY],
  [switchX + 28, switchY],
];

/** One line of the phone's list of permissions: sign, two lines of text, switch. */
function permission(y: number, isFaint: boolean) {
  const [bar, ground] = isFaint ? ['#34353C', '#27282D'] : ['#8C8D98', '#3A3B43'];
  return layer([
    group([box([isFaint ? 120 : 168, 17], 8.5, [isFaint ? 344 : 368, y - 14]), fill(bar)]),
    group([box([100, 13], 6.5, [334, y + 16]), fill(isFaint ? bar : '#5A5B66')]),
    ...(isFaint ? [group([box([64, 64], 20, [222, y]), box([100, 54], 27, [switchX, y]), fill(bar)])] : []),
    group([box([560, isFaint ? 108 : 124], 34, [440, y]), fill(ground)]),
  ]);
}

const cameraSign = layer(
  [
    group([circle(21), stroke('#7A5CF5', 5.5)]),
    group([box([54, 38], 10, [0, 2]), box([26, 20], 7, [0, -15]), fill('#FFFFFF')]),
    group([box([76, 76], 24), gradient(['#B48CFF', '#6A48F0'], [-30, -38], [30, 38])]),
  ],
  { at: [226, switchY] },
);

/** A finger comes, switches the camera's permission on, and leaves. */
function cameraSetting(): string {
  const light: Motion = [
    [50, 0],
    [62, 100],
    [150, 100],
    [162, 0],
  ];
  const finger = pointingHand({
    at: [
      [8, [760, 400]],
      [38, [640, 232]],
      [70, [640, 232]],
      [100, [760, 400]],
    ],
    scale: [
      [38, 100],
      [48, 88],
      [60, 100],
    ],
    opacity: [
      [8, 0],
      [22, 100],
      [84, 100],
      [98, 0],
    ],
  });
  const ripple = layer([group([circle(100), stroke('#C9BBFF', 4)])], {
    at: [switchX, switchY],
    scale: [
      [48, 50],
      [84, 200],
    ],
    opacity: [
      [47, 0],
      [50, 90],
      [84, 0],
    ],
  });
  const knob = layer([group([circle(48), fill('#FFFFFF')])], {
    at: [
      [50, isOff],
      [62, isOn],
      [150, isOn],
      [162, isOff],
    ],
  });
  const track = layer(
    [group([box([118, 64], 32), fill('#8E77F8', light)]), group([box([118, 64], 32), fill('#5A5B66')])],
    { at: [switchX, switchY] },
  );
  const rows = [permission(switchY, false), permission(switchY - 134, true), permission(switchY + 134, true)];
  return animation({ size: [880, 440], frames, layers: [finger, ripple, knob, track, cameraSign, ...rows] });
}

export const cameraFiles: AssetFile[] = [{ path: 'lottie/camera_setting.json', make: async () => cameraSetting() }];

/** A photo that comes with the app, offered to those who have none of their own at hand. */
export interface PhotoSample {
  id: number;
  /** What is used when it is picked. */
  image: string;
  /** What the picker shows. */
  tile: string;
  width: number;
  height: number;
}

type Pictures = readonly [image: number, tile?: number];

/** Samples with running ids, each from the numbers of its pictures. */
function samples(firstId: number, width: number, height: number, ...photos: Pictures[]): PhotoSample[] {
  const asset = (picture: number) => `assets/images/history_sample${picture}.jpg`;
  return photos.map(([image, tile = image], place) => ({
    id: firstId + place,
    image: asset(image),
    tile: asset(tile),
    width,
    height,
  }));
}

/** By what a template or tool asks for. */
export const photoSamples = {
  general: samples(2025031901, 1200, 1600, [1], [2]),
  freeCrop: samples(2025031903, 768, 1024, [3], [4], [5]),
  singleFull: samples(2025031906, 960, 1280, [6], [7]),
  muscle: samples(2025031908, 1170, 1547, [17, 18], [19, 20]),
  enhancer: [...samples(2025031910, 480, 360, [21, 22]), ...samples(2025031911, 480, 720, [23, 24])],
  magicBrush: samples(2025031912, 605, 847, [25, 26], [27, 28]),
  removal: [...samples(2025031914, 880, 661, [29, 30]), ...samples(2025031915, 480, 673, [31, 32])],
  halfBody: samples(2025031916, 768, 1024, [33], [34], [35]),
  fullBody: samples(2025081819, 840, 840, [36], [37]),
  hair: samples(2025081821, 840, 840, [38], [39]),
};

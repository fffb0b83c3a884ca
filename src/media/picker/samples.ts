/** A photo that comes with the app, for users who want to try something first. */
export interface SamplePhoto {
  id: number;
  image: string;
  /** What the picker shows. */
  tile: string;
}

const sample = (id: number, image: number, tile = image): SamplePhoto => ({
  id,
  image: `assets/images/history_sample${image}.jpg`,
  tile: `assets/images/history_sample${tile}.jpg`,
});

/** What the picker offers, by what the photos are for. */
export const samples = {
  portrait: [sample(2025031901, 1), sample(2025031902, 2)],
  group: [sample(2025031903, 3), sample(2025031904, 4), sample(2025031905, 5)],
  standing: [sample(2025031906, 6), sample(2025031907, 7)],
  muscle: [sample(2025031908, 17, 18), sample(2025031909, 19, 20)],
  restoration: [sample(2025031910, 21, 22), sample(2025031911, 23, 24)],
  magicBrush: [sample(2025031912, 25, 26), sample(2025031913, 27, 28)],
  removal: [sample(2025031914, 29, 30), sample(2025031915, 31, 32)],
  halfBody: [sample(2025031916, 33), sample(2025031917, 34), sample(2025031918, 35)],
  makeup: [sample(2025081819, 36), sample(2025081820, 37)],
  hair: [sample(2025081821, 38), sample(2025081822, 39)],
};

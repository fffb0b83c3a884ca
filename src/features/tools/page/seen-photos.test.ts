import { expect, onTestFinished, test } from 'vitest';
import { type LoadState, loaded, loading } from '../../../common/load-state';
import { signal } from '../../../common/signals';
import type { Size } from '../../../platform/window';
import { SeenPhotos } from './seen-photos';

test('it is settled only while what is in front shows the wanted photo as its file is now', () => {
  const path = signal('/a');
  const opened: { photo: { value: LoadState<Size> } }[] = [];
  const photos = new SeenPhotos(path, signal([]), {
    open() {
      const view = { photo: signal<LoadState<Size>>(loading), dispose: () => undefined };
      opened.push(view);
      return view;
    },
  });
  const arrive = () => {
    for (const { photo } of opened) photo.value = loaded({ width: 1, height: 1 });
  };
  arrive();
  expect(photos.isSettled).toBe(true);
  path.value = '/b';
  expect(photos.isSettled).toBe(false);
  arrive();
  expect(photos.isSettled).toBe(true);
  photos.renew('/b');
  expect(photos.isSettled).toBe(false);
  arrive();
  expect(photos.isSettled).toBe(true);
});

test('the photos one step away are made ready, also for views that need no further word', () => {
  const opened: string[] = [];
  const path = signal('second');
  const beside = signal(['first', 'third']);
  const seen = new SeenPhotos(path, beside, {
    open(photo) {
      opened.push(photo);
      return { photo: signal(loaded({ width: 1, height: 1 })), dispose: () => undefined };
    },
  });
  onTestFinished(() => seen.dispose());
  expect(opened).toEqual(['second', 'first', 'third']);
  beside.value = ['second', 'fourth'];
  path.value = 'third';
  expect(opened).toEqual(['second', 'first', 'third', 'fourth']);
});

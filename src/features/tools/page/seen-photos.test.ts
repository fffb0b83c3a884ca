import { expect, onTestFinished, test } from 'vitest';
import { loaded } from '../../../common/load-state';
import { signal } from '../../../common/signals';
import { SeenPhotos } from './seen-photos';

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

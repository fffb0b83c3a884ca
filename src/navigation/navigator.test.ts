import { expect, test } from 'vitest';
import { onAppEvent } from '../common/event-bus';
import { Navigator, NavigatorEvent } from './navigator';
import { bool, int, oneOf, optional, real, text } from './query';
import { route, routeWith } from './route';

const home = route('/');
const list = route('/list');
const picker = routeWith<{ photos: string[] }, string>()('/picker');
const crop = route('/crop', {
  uri: text,
  source: oneOf(['face', 't2v']),
  ratio: optional(real, 0.75),
  index: optional(int, 0),
  play: optional(bool, false),
});

function open() {
  const router = new Navigator([home, list, picker, crop]);
  router.go(home);
  return router;
}
const names = (router: Navigator) => router.layers.peek().map(({ name }) => name);

test('a page gives its result to the one that opened it', async () => {
  const router = open();
  const result = router.push(picker, {}, { photos: [] });
  router.pop('a.jpg');
  expect(await result).toBe('a.jpg');
  const left = router.push(picker, {}, { photos: [] });
  await router.back();
  expect(await left).toBeUndefined();
});

test('back closes the top layer only, asks it first, and leaves the last one to the system', async () => {
  const router = open();
  void router.push(list);
  void router.show(() => 'dialog');
  await router.back();
  expect(names(router)).toEqual(['/', '/list']);
  let asked = 0;
  if (router.top) router.top.mayLeave = () => ++asked > 6;
  for (let press = 0; press < 6; press++) expect(await router.back()).toBe(true);
  expect(names(router)).toEqual(['/', '/list']);
  expect(await router.back()).toBe(true);
  expect(await router.back()).toBe(false);
});

test('back leaves the page that has opened while the old one was asked', async () => {
  const router = open();
  void router.push(list);
  let answer: (mayLeave: boolean) => void = () => undefined;
  if (router.top) router.top.mayLeave = () => new Promise((resolve) => (answer = resolve));
  const back = router.back();
  router.go(home);
  answer(true);
  expect(await back).toBe(true);
  expect(names(router)).toEqual(['/']);
});

test('goes back to a named page, or one step when there is none', () => {
  const router = open();
  void router.push(list);
  void router.push(picker, {}, { photos: [] });
  void router.show(() => 'dialog');
  router.popUntil('/list?tab=1');
  expect(names(router)).toEqual(['/', '/list']);
  router.popUntil('/nowhere');
  expect(names(router)).toEqual(['/']);
});

test('something is always open', () => {
  const router = open();
  router.go(list);
  router.pop();
  expect(names(router)).toEqual(['/']);
  const first = router.top;
  router.pop();
  expect(router.top).toBe(first);

  router.go(list);
  const { top: page } = router;
  void router.show(() => 'dialog');
  page?.close();
  expect(names(router)).toEqual(['/']);
});

test('a go replaces everything, open dialogs included, and announces no pops', async () => {
  const router = open();
  const heard: string[] = [];
  const off = onAppEvent(NavigatorEvent, (event) => heard.push(`${event}`));
  const answer = router.show(() => 'dialog');
  router.go(list);
  expect(await answer).toBeUndefined();
  expect(names(router)).toEqual(['/list']);
  expect(heard).toEqual([
    'NavigatorEvent{type: push, currentRoute: , previousRoute: /}',
    'NavigatorEvent{type: push, currentRoute: /list, previousRoute: }',
  ]);
  off();
});

test.each([
  ['/crop?uri=a&source=face', { uri: 'a', source: 'face', ratio: 0.75, index: 0, play: false }],
  ['/crop?uri=a?b&source=face', { uri: 'a?b', source: 'face' }],
  ['/crop?uri=a&source=t2v&ratio=1.5&index=2&play=true', { uri: 'a', source: 't2v', ratio: 1.5, index: 2, play: true }],
])('reads %s', (location, query) => {
  const router = open();
  void router.pushLocation(location);
  expect(router.top?.content).toMatchObject({ route: crop, props: { query } });
});

test.each(['/crop?uri=a', '/crop?uri=a&source=cat', '/crop?uri=a&source=face&play=yes', '/nowhere', '/picker'])(
  '%s leads to the first page',
  async (location) => {
    const router = open();
    void router.push(list);
    await router.pushLocation(location);
    expect(names(router)).toEqual(['/']);
  },
);

import { expect, test, vi } from 'vitest';
import { TestClock } from '../../../common/test-clock';
import { makeDrawModel } from '../../../data/draw-model';
import { PageArgs } from '../../../navigation/page-args';
import type { DrawProcessResponse } from '../../../net/api/answers';
import type { Size } from '../../../platform/window';
import { Draft } from './draft';
import { EditorSession, type SessionServices } from './session';
import type { Tool, ToolChoice } from './tool';
import type { ToolJob, ToolPicture } from './tool-job';

type Answer = ['RENDERING' | 'SUCCEED' | 'FAILED', pictures: number, flag?: 1];

const photo = { path: '/photo', width: 30, height: 40 };
const style = (id: number): ToolChoice => ({ template: makeDrawModel({ id }) });

/** A page with one tool open. Each draw gets the next answer, which stays. */
function open(answers: Answer[], more: Partial<Tool> = {}) {
  const clock = new TestClock(0);
  const draws: Answer[] = [];
  const answerOf = (id: number): DrawProcessResponse => {
    const [status, pictures, flag = 0] = draws[id] as Answer;
    return {
      drawRequestId: String(id),
      status,
      progress: { process: 0, inLine: 0, secondsLeft: 9, minSecondsLeft: -1 },
      drawNum: 1,
      imageUrls: Array.from({ length: pictures }, (_, place) => `${id}/${place}`),
      sensitiveFlags: [flag],
    } as DrawProcessResponse;
  };
  const tool: Tool = {
    name: 'ai-hair',
    photo: { prepare: async (photo) => photo, explain: vi.fn() },
    request: vi.fn(async () => answerOf(draws.push(answers.shift() ?? ['SUCCEED', 1]) - 1)),
    pictures: 1,
    trackChoice: vi.fn(),
    trackStart: vi.fn(),
    ...more,
  };
  const services = {
    draws: {
      clock,
      upload: vi.fn(async (path: string) => path),
      ask: async (id: string) => answerOf(Number(id)),
      reconnect: async () => false,
    },
    cut: async (path, { rect }) => `${path} from ${rect.left}`,
    fetch: vi.fn(async (url) => ({ ...photo, path: url })),
    begin: vi.fn(),
    hear: vi.fn(),
    tellFailure: vi.fn(),
    prepare: vi.fn(async (_, photo) => photo),
    tellBusy: vi.fn(),
    trackReturn: vi.fn(),
    save: vi.fn(async () => true),
    close: vi.fn(),
  } satisfies SessionServices;
  const session = new EditorSession({ photo, tool, args: new PageArgs(), folder: '/editor' }, services);
  const choose = async (id: number, time = 30_000) => {
    session.choose(tool, style(id));
    await clock.turn(time);
  };
  const seen = () => {
    const { kind, ...view } = session.front.peek()?.view.peek() ?? { kind: 'nothing' };
    if ('why' in view) return view.why;
    return 'photo' in view && view.photo ? `${view.photo.path}${view.isCovered ? ' covered' : ''}` : kind;
  };
  return { clock, services, session, tool, choose, seen };
}

test('what was made before shows again at once; a redo makes it anew, and giving that up brings it back', async () => {
  const { clock, session, tool, choose, seen } = open([
    ['SUCCEED', 1],
    ['SUCCEED', 1],
    ['RENDERING', 0],
  ]);
  await choose(1);
  await choose(2);
  await choose(1, 0);
  expect([seen(), vi.mocked(tool.request).mock.calls.length]).toEqual(['0/0', 2]);
  session.redo();
  await clock.turn(1000);
  expect([seen(), vi.mocked(tool.request).mock.calls.length]).toEqual(['drawing', 3]);
  session.jobs.cancel();
  expect(seen()).toBe('0/0');
  expect([tool.trackChoice, tool.trackStart].map((event) => vi.mocked(event as () => void).mock.calls.length)).toEqual([
    3, 3,
  ]);
});

test('a redo that fails leaves what was there', async () => {
  const { clock, session, choose, seen } = open([
    ['SUCCEED', 1],
    ['FAILED', 0],
    ['FAILED', 0],
  ]);
  await choose(1);
  session.redo();
  await clock.turn(30_000);
  const failed = session.jobs.current.peek() as ToolJob;
  session.jobs.again(failed);
  await clock.turn(30_000);
  expect(seen()).toBe('draw');
  session.jobs.forget(session.jobs.current.peek() as ToolJob);
  expect(seen()).toBe('0/0');
});

test('while a job runs nothing else begins; a second tap on its option is none', async () => {
  const { services, session, tool, choose } = open([['RENDERING', 0]]);
  await choose(1, 100);
  await choose(1, 100);
  expect(services.tellBusy).not.toHaveBeenCalled();
  await choose(2, 100);
  session.apply();
  expect(services.tellBusy).toHaveBeenCalledTimes(2);
  expect(tool.request).toHaveBeenCalledOnce();
});

test('a failed job is never shown again: the same choice takes its place', async () => {
  const { services, session, choose, seen } = open([['FAILED', 0]]);
  await choose(1);
  expect([seen(), services.tellFailure.mock.calls.length]).toEqual(['draw', 1]);
  await choose(1);
  expect([seen(), session.jobs.alike.peek().length]).toEqual(['1/0', 1]);
});

test.each<[string, Answer, string]>([
  ['a job that brings fewer pictures than it should', ['SUCCEED', 1], 'draw'],
  ['a picture that may be sensitive', ['SUCCEED', 2, 1], '0/0 covered'],
])('%s can be neither applied nor saved', async (_, answer, expected) => {
  const { services, session, choose, seen } = open([answer], { pictures: 4 });
  await choose(1);
  const [job] = session.jobs.alike.peek();
  if (expected === 'draw' && job?.pictures[1]) session.pick(job.pictures[1]);
  expect(seen()).toBe(expected);
  session.apply();
  expect(await session.save()).toBe(false);
  expect([session.steps.peek().length, services.save.mock.calls.length]).toEqual([1, 0]);
});

test('applied results are steps to go back and forth; a new one cuts off those ahead, and has to be saved', async () => {
  const { session, tool, choose } = open([]);
  const applied = async (id: number) => {
    await session.openTool(tool);
    await choose(id);
    expect(session.hasUnsaved).toBe(true);
    session.apply();
  };
  const paths = () => session.steps.peek().map((step) => step.photo.path);
  await applied(1);
  await applied(2);
  expect([paths(), session.photo.peek().path]).toEqual([['/photo', '0/0', '1/0'], '1/0']);
  expect([session.before.peek(), session.hasUnsaved]).toEqual(['/photo', true]);
  session.go(-1);
  await session.save();
  session.go(1);
  expect(session.hasUnsaved).toBe(true);
  await session.save();
  expect(session.hasUnsaved).toBe(false);
  session.go(-1);
  session.go(-1);
  session.go(-1);
  expect([session.photo.peek().path, session.before.peek()]).toEqual(['/photo', undefined]);
  session.go(1);
  await applied(3);
  expect([paths(), session.hasUnsaved]).toEqual([['/photo', '0/0', '2/0'], true]);
});

test('of a tool for a part only that is sent; a photo without one starts nothing', async () => {
  const part = { of: () => ({ left: 5, top: 0, right: 9, bottom: 9 }), quality: 90, edge: 32 } as const;
  const { tool, choose } = open([], { part });
  await choose(1);
  expect(vi.mocked(tool.request).mock.calls[0]?.[1]).toEqual({ photo: '/photo from 5' });
  const without = open([], { part: { ...part, of: () => undefined } });
  await without.choose(1);
  expect(without.tool.photo.explain).toHaveBeenCalledOnce();
  expect(without.services.begin).not.toHaveBeenCalled();
});

test('the user turns from picture to picture; where there is none, nothing can be applied', async () => {
  const { session, choose, seen } = open([['SUCCEED', 4]], { pictures: 4 });
  await choose(1);
  session.pick(session.jobs.current.peek()?.pictures[2] as ToolPicture);
  expect(seen()).toBe('0/2');
  session.pick('none');
  session.apply();
  expect([session.isReady.peek(), session.steps.peek().length]).toEqual([false, 1]);
});

test('after the page has gone nothing goes on and nobody hears of it', async () => {
  const { clock, services, session, choose } = open([['RENDERING', 0]]);
  await choose(1, 500);
  session.dispose();
  const heard = services.hear.mock.calls.length;
  await clock.turn(60_000);
  expect([services.hear.mock.calls.length, services.close.mock.calls.length]).toEqual([heard, 1]);
  expect(services.tellFailure).not.toHaveBeenCalled();
});

type Words = ToolChoice & { words: string };

/** A tool with a field, in which every step goes on from the picture that is seen. */
function openChain(answers: Answer[]) {
  const firstSize = ({ width, height }: Size) => ({ width: width * 100, height: height * 100 });
  const chain = { source: 'shown', comparedWith: 'source', firstSize } as const;
  const opened = open(answers, { chain });
  const { clock, session, tool } = opened;
  const draft = new Draft<Words>(session.jobs, { ...style(9), words: '' });
  const say = async (words: string, time = 30_000) => {
    draft.write({ words });
    session.goOn(tool, draft.take());
    await clock.turn(time);
  };
  /** From which photo each step was asked for, and with which words. */
  const asked = () =>
    vi.mocked(tool.request).mock.calls.map(([choice, keys]) => `${(choice as Words).words} of ${keys.photo}`);
  const field = () => draft.value.peek().words;
  return { ...opened, draft, say, asked, field };
}

test('each step goes on from the shown one; a new one cuts off those ahead, and giving it up brings them back', async () => {
  const { session, say, asked, seen, tool } = openChain([
    ['SUCCEED', 1],
    ['SUCCEED', 1],
    ['RENDERING', 0],
  ]);
  await say('a');
  await say('b');
  session.go(-1);
  expect([seen(), session.before.peek(), session.way.peek()]).toEqual(['0/0', '/photo', { place: 1, last: 2 }]);
  await say('c', 1000);
  expect(asked()).toEqual(['a of /photo', 'b of 0/0', 'c of 0/0']);
  expect(vi.mocked(tool.request).mock.calls.map(([, , , { width }]) => width)).toEqual([3000, 30, 30]);
  expect([session.jobs.count.peek(), session.way.peek().last]).toEqual([2, 0]);
  session.jobs.cancel();
  session.go(1);
  expect(seen()).toBe('1/0');
});

test.each<[string, Answer]>([
  ['has failed', ['FAILED', 0]],
  ['may be sensitive', ['SUCCEED', 1, 1]],
])('a step that %s gives way to the next one, which begins where it did; its words come back', async (_, answer) => {
  const { session, say, asked, field, seen } = openChain([['SUCCEED', 1], answer, ['RENDERING', 0]]);
  await say('a');
  await say('b');
  expect([field(), session.isReady.peek()]).toEqual(['b', false]);
  await say('given up', 1000);
  session.jobs.cancel();
  expect(field()).toBe('given up');
  await say('c');
  expect(asked()).toEqual(['a of /photo', 'b of 0/0', 'given up of 0/0', 'c of 0/0']);
  expect([seen(), field(), session.way.peek()]).toEqual(['3/0', '', { place: 2, last: 2 }]);
});

test('a refused step leaves the one before it, and its words', async () => {
  const { session, say, asked, field, seen } = openChain([
    ['SUCCEED', 1],
    ['FAILED', 0],
  ]);
  await say('a');
  await say('b');
  session.jobs.forget(session.jobs.current.peek() as ToolJob, true);
  expect([seen(), field(), session.way.peek()]).toEqual(['0/0', 'b', { place: 1, last: 1 }]);
  await say('c');
  expect(asked()).toEqual(['a of /photo', 'b of 0/0', 'c of 0/0']);
  expect(field()).toBe('');
});

test('the next step waits until the picture that it goes on from is there', async () => {
  const { clock, services, session, say, asked, seen } = openChain([]);
  let arrive = () => {};
  services.fetch.mockImplementationOnce(
    (path: string) =>
      new Promise((resolve) => {
        arrive = () => resolve({ ...photo, path });
      }),
  );
  await say('a');
  expect([seen(), session.isFree()]).toEqual(['arriving', false]);
  await say('b');
  arrive();
  await clock.turn(0);
  await say('c');
  expect(asked()).toEqual(['a of /photo', 'c of 0/0']);
});

test('a failed step that runs again keeps its place', async () => {
  const { clock, session, say, seen } = openChain([
    ['SUCCEED', 1],
    ['FAILED', 0],
  ]);
  await say('a');
  await say('b');
  session.jobs.again(session.jobs.current.peek() as ToolJob);
  await clock.turn(30_000);
  expect([seen(), session.way.peek()]).toEqual(['2/0', { place: 2, last: 2 }]);
});

test('the field tells what led on from the picture that is seen, and nothing that was written is lost', async () => {
  const { session, draft, say, field } = openChain([
    ['SUCCEED', 1],
    ['SUCCEED', 1],
    ['RENDERING', 0],
  ]);
  await say('a');
  await say('b');
  draft.write({ words: 'half a sen' });
  const fields = [-1, -1, 1, 1].map((by) => {
    session.go(by as -1 | 1);
    return field();
  });
  expect(fields).toEqual(['b', 'a', 'b', 'half a sen']);
  session.go(-1);
  draft.write({ words: 'b, but red' });
  session.go(1);
  session.go(-1);
  expect(field()).toBe('b, but red');
  session.go(1);
  await say('tence', 1000);
  expect(field()).toBe('');
  session.jobs.cancel();
  expect(field()).toBe('tence');
});

test('another photo ends the chain, and takes over what was refused', async () => {
  const { session, say } = openChain([
    ['SUCCEED', 1],
    ['FAILED', 0],
  ]);
  await say('a');
  await say('b');
  await session.replacePhoto({ ...photo, path: '/other' });
  expect([session.way.peek(), session.handedOn]).toMatchObject([{ place: 0, last: 0 }, { words: 'b' }]);
});

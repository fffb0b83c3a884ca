/*
 * Tests how the catalogue picks between the network and what comes with the app, and what it shows
 * while loads run, fail or replace each other. A helper builds a catalogue on fake sources and a
 * clock that moves only when told, so a wait of seconds costs nothing and the order of answers is
 * up to the test. The sources look up their answers at each call, so a test can change the network
 * between two loads. Which configuration won is read from the name of its tab.
 */
import { expect, test } from 'vitest';
import type { LoadState } from '../../common/load-state';
import { TestClock } from '../../common/test-clock';
import { makeDrawModel } from '../../data/draw-model';
import { type HomeConfig, homeConfig } from '../../data/home-config';
import type { ConnectivityState } from '../../platform/connectivity';
import { type CatalogSources, HomeCatalog } from './home-catalog';

/**
 * Only the first is in a tab; the second can be reached through the recommendations alone.
 */
const templates = [makeDrawModel({ id: 1 }), makeDrawModel({ id: 2 })];
/**
 * The name ends up as a tab, so it tells configurations apart; the tab for tools is there to be
 * dropped.
 */
const configOf = (name: string) =>
  homeConfig.read({
    last_update_time: 1,
    model_url: `${name}.json`,
    tabs: [
      { tab_name: 'Tools', tab_id: 't', model_id_list: ['1'] },
      { tab_name: name, tab_id: 'n', model_id_list: ['1'] },
    ],
  });

interface Network {
  state?: ConnectivityState;
  config?: () => Promise<HomeConfig>;
  builtIn?: CatalogSources['builtIn'];
}

/** A catalogue with a network that the test changes as it goes. */
function open(given: Network = {}) {
  const network = {
    asked: 0,
    state: 'other' as ConnectivityState,
    config: async () => configOf('Fresh'),
    builtIn: async () => ({ config: configOf('Built-in'), templates }),
    ...given,
  };
  const listeners = new Set<(state: ConnectivityState) => void>();
  const clock = new TestClock();
  const catalog = new HomeCatalog(
    {
      config() {
        // Counted before the answer, so requests that fail count too.
        network.asked++;
        return network.config();
      },
      templates: async () => templates,
      // No template has the id 99, so it has to be left out of the recommendations.
      recommendedIds: async () => [2, 99],
      builtIn: () => network.builtIn(),
      connectivity: {
        current: async () => network.state,
        onChange(callback) {
          listeners.add(callback);
          return () => listeners.delete(callback);
        },
      },
    },
    clock,
  );
  function connect(state: ConnectivityState): void {
    network.state = state;
    for (const hear of listeners) hear(state);
  }
  return { catalog, clock, network, connect };
}

function shown({ catalog }: { catalog: HomeCatalog }): string | undefined {
  const state = catalog.content.peek();
  return state.kind === 'loaded' ? state.value.tabs.map(({ name }) => name).join() : state.kind;
}

/** Answers when the test says so. */
function held<T>() {
  const answers: ((value: T) => void)[] = [];
  // Answers are kept in the order of the calls, and an abort is ignored, so even a load that was
  // replaced can still get its answer.
  return { answers, ask: () => new Promise<T>((resolve) => answers.push(resolve)) };
}
const offline = async (): Promise<never> => {
  throw new Error('offline');
};

test('gives every tab its templates, without the one for tools', async () => {
  const home = open();
  home.catalog.start();
  expect(shown(home)).toBe('loading');
  // No time passes, but the promises that the load awaits get their turn.
  await home.clock.turn(0);
  expect(shown(home)).toBe('Fresh');
  expect(home.catalog.templateById(1)).toBe(templates[0]);
  expect(home.catalog.recommended.peek()).toEqual({
    kind: 'loaded',
    value: [templates[1]],
  } satisfies LoadState<unknown>);
});

test('starts from what the app has and catches up with the first connection, once', async () => {
  const home = open({ state: 'none', config: offline });
  home.catalog.start();
  await home.clock.turn(0);
  expect(shown(home)).toBe('Built-in');
  home.network.config = async () => configOf('Fresh');
  // The first connection brings a load that succeeds and ends the listening, so the later changes
  // reach nobody.
  for (const state of ['other', 'none', 'other'] as const) {
    home.connect(state);
    await home.clock.turn(0);
    expect(shown(home)).toBe('Fresh');
  }
  // One request failed at the start and one succeeded after connecting.
  expect(home.network.asked).toBe(2);
});

test('a slow network gets its time, but the user does not wait for it', async () => {
  const network = held<HomeConfig>();
  const home = open({ config: network.ask });
  void home.catalog.load();
  await home.clock.turn(4999);
  expect(shown(home)).toBe('loading');
  // This completes the 5000 ms of patience; the request goes on, and its late answer still
  // replaces the built-in content.
  await home.clock.turn(1);
  expect(shown(home)).toBe('Built-in');
  network.answers[0]?.(configOf('Fresh'));
  await home.clock.turn(0);
  expect(shown(home)).toBe('Fresh');
});

test('joins a running load; one that was replaced publishes nothing', async () => {
  const network = held<HomeConfig>();
  const home = open({ config: network.ask });
  // The very same promise, not just an equal one: the second call starts nothing.
  expect(home.catalog.load()).toBe(home.catalog.load());
  void home.catalog.load({ force: true });
  // The configuration is asked for only after the connectivity is known, so neither request exists
  // before this turn.
  await home.clock.turn(0);
  expect(network.answers).toHaveLength(2);
  network.answers[1]?.(configOf('New'));
  await home.clock.turn(0);
  network.answers[0]?.(configOf('Old'));
  // Goes well past the patience, so that a timer left running would show itself too.
  await home.clock.turn(10_000);
  expect(shown(home)).toBe('New');
});

test('a failed load leaves what is shown; with nothing to show, the next one starts afresh', async () => {
  const home = open();
  await home.catalog.load();
  home.network.config = offline;
  // The fallback finds the catalogue filled and leaves it alone, so the built-in tabs don't
  // replace fresher ones.
  await home.catalog.load();
  expect(shown(home)).toBe('Fresh');

  const empty = open({ config: offline, builtIn: offline });
  await empty.catalog.load();
  expect(shown(empty)).toBe('failed');
  empty.network.config = async () => configOf('Fresh');
  // Not awaited yet, because the change from failed to loading happens within the call and would
  // be over afterwards.
  const retry = empty.catalog.load();
  expect(shown(empty)).toBe('loading');
  await retry;
  expect(shown(empty)).toBe('Fresh');
});

import { setTimeout as sleep } from 'node:timers/promises';
import type { CDPSession, Page } from '@playwright/test';
import { en } from '../../src/l10n/en.ts';
import { flick, pageMemory } from './measures.ts';
import type { Bench } from './run.ts';

const minutes = Number(process.env.MINUTES ?? 2);
const seed = Number(process.env.SEED ?? Date.now() % 1000);
/** What stands in the place of a page that couldn't be drawn. */
const failedPage = `${en.somethingWentWrong}${en.continueAction}`;
const words = ['a cat on a roof', '#fail', '#unsafe', '#busy', 'ñandú 猫 🙂', 'x'.repeat(300)];

/** Taps, swipes, types and goes back at random, and tells what breaks. SEED and MINUTES choose the walk. */
export default async function measure({ openPage, address, print }: Bench): Promise<void> {
  const { page, context } = await openPage();
  const session = await context.newCDPSession(page);
  await context.route(
    (url) => url.origin !== address && url.protocol.startsWith('http'),
    (route) => route.abort(),
  );
  const steps: string[] = [];
  const tell = (what: string) => print(what, `after ${steps.slice(-6).join(', ')}`);
  page.on('pageerror', (error) => tell(String(error.stack)));
  page.on('filechooser', (chooser) => void chooser.setFiles('tools/assets/photos/astronaut.webp').catch(() => {}));
  context.on('page', (other) => void other.close());

  await page.goto(address);
  const home = page.getByRole('tab', { name: 'Home', exact: true }).and(page.locator(':not([inert] *)'));
  await home.waitFor();
  print(`seed ${seed}: memory at the start`, await pageMemory(session));
  const walk = new Walk(page, session, steps);
  const begin = Date.now();
  let [seenAt, measuredAt, isHome] = [begin, begin, true];
  while (Date.now() < begin + minutes * 60_000) {
    // Back would lead from the home page out of the app.
    await walk.step(isHome ? 0 : 0.1).catch(() => undefined);
    await sleep(200);
    isHome = (await home.count()) > 0;
    // Elsewhere it would tell of that page.
    if (isHome && Date.now() > measuredAt + 30_000) {
      print(`memory on the home page after ${steps.length} steps`, await pageMemory(session));
      measuredAt = Date.now();
    }
    const text = await page.evaluate(textInFront);
    if (text.endsWith(failedPage)) tell('a page has failed');
    if (text) seenAt = Date.now();
    if (Date.now() < seenAt + 10_000) continue;
    tell('nothing was to be seen for ten seconds');
    break;
  }
  await context.close();
}

/** Runs in the page. Pictures count as text. */
function textInFront(): string {
  const layers = [...document.querySelectorAll<HTMLElement>('#root > :not([inert])')];
  return layers
    .map((layer) => layer.textContent.trim() || (layer.querySelector('img, canvas, video') ? '-' : ''))
    .join('');
}

/** Runs in the page: what a finger could tap now. */
function findTargets(): { x: number; y: number; name: string; isText: boolean }[] {
  const known = document.querySelectorAll<HTMLElement>('button, a, input, textarea, canvas, [role], [tabindex]');
  return [...known].flatMap((element) => {
    const box = element.getBoundingClientRect();
    const [x, y] = [box.x + box.width / 2, box.y + box.height / 2];
    const top = document.elementFromPoint(x, y);
    if (!top || !element.contains(top) || element.closest('[inert]')) return [];
    const name = (element.ariaLabel ?? element.textContent).replace(/\s+/g, ' ').slice(0, 30) || element.localName;
    return [{ x, y, name, isText: element.matches('textarea, input:not([type=range])') }];
  });
}

class Walk {
  readonly #tapped = new Map<string, number>();
  #random = seed;

  constructor(
    private readonly page: Page,
    private readonly session: CDPSession,
    private readonly steps: string[],
  ) {}

  /** `backs` is the share of steps back; on the home page they would lead out of the app. */
  async step(backs: number): Promise<void> {
    if (this.#next() < backs) {
      this.steps.push('back');
      await this.page.goBack({ timeout: 3000, waitUntil: 'commit' });
    } else if (this.#next() < 0.1) {
      const [way, isAside] = [this.#next() * 600 - 300, this.#next() < 0.4];
      this.steps.push(`flick by ${Math.round(way)}`);
      await flick(this.session, way, { isAside, rest: 0 });
    } else await this.#tap();
  }

  /** What was tapped least comes first, so that the walk gets about. */
  async #tap(): Promise<void> {
    const targets = await this.page.evaluate(findTargets);
    const worth = ({ name }: { name: string }) => this.#next() / (1 + (this.#tapped.get(name) ?? 0)) ** 2;
    const [best] = targets.map((target) => ({ target, worth: worth(target) })).sort((a, b) => b.worth - a.worth);
    if (!best) return;
    const { x, y, name, isText } = best.target;
    this.#tapped.set(name, (this.#tapped.get(name) ?? 0) + 1);
    this.steps.push(name);
    await this.page.touchscreen.tap(x, y);
    if (isText) await this.page.keyboard.insertText(words[Math.floor(this.#next() * words.length)] ?? '');
  }

  /** From 0 to 1, the same again for the same seed. */
  #next(): number {
    this.#random = (this.#random * 48_271 + 11) % 2_147_483_647;
    return this.#random / 2_147_483_647;
  }
}

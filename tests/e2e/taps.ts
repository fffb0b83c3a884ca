import type { Locator, Page } from '@playwright/test';

type QuickLocator = Locator & { clickAtOnce: Locator['click'] };

/** The app takes a second tap that comes sooner for one half of a double tap. */
const pause = 550;
let last = 0;

/** What a finger reaches: of a page that is on its way in and the one below it, only the upper. */
const inFront = ':not([inert], [inert] *)';

/**
 * Lets every `click` come as slowly after the last one as people tap, and only on what a finger reaches; a `dblclick`
 * stays as quick as it is.
 */
export function tapCalmly(page: Page): void {
  const locators = Object.getPrototypeOf(page.locator('*')) as QuickLocator;
  if (Object.hasOwn(locators, 'clickAtOnce')) return;
  Object.assign(locators, { clickAtOnce: locators.click });
  const { dblclick } = locators;
  locators.dblclick = async function (this: QuickLocator, options) {
    await dblclick.call(this, options);
    last = Date.now();
  };
  locators.click = async function (this: QuickLocator, options) {
    await new Promise((resolve) => setTimeout(resolve, last + pause - Date.now()));
    try {
      await (this.and(this.page().locator(inFront)) as QuickLocator).clickAtOnce(options);
    } catch (error) {
      // The report shows the first line of the stack, which is to be the test's.
      if (error instanceof Error) error.stack = error.stack?.replace(/\n.*\/taps\.ts.*/, '') ?? '';
      throw error;
    }
    last = Date.now();
  };
}

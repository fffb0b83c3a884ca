import type { Locator, Page } from '@playwright/test';

/** The app takes a second tap that comes sooner for one half of a double tap. */
const pause = 550;
let last = 0;
let isCalm = false;

/** Lets every `click` come as slowly after the last as people tap; a `dblclick` stays as quick as it is. */
export function tapCalmly(page: Page): void {
  if (isCalm) return;
  isCalm = true;
  const locators = Object.getPrototypeOf(page.locator('*')) as Locator;
  const { click } = locators;
  locators.click = async function (this: Locator, options) {
    await new Promise((resolve) => setTimeout(resolve, last + pause - Date.now()));
    try {
      await click.call(this, options);
    } catch (error) {
      // The report shows the first line of the stack, which is to be the test's.
      if (error instanceof Error) error.stack = error.stack?.replace(/\n.*\/taps\.ts.*/, '') ?? '';
      throw error;
    }
    last = Date.now();
  };
}

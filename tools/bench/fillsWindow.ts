import type { Page } from 'playwright-core';

/** For `timeUntil`: whether the list whose rows have these elements reaches down to the window's end. */
export const fillsWindow = (page: Page, selector: string) =>
  page.evaluateHandle(
    (selector) => () => {
      const last = [...document.querySelectorAll(selector)].at(-1)?.getBoundingClientRect();
      return last !== undefined && last.bottom > innerHeight - last.height * 2;
    },
    selector,
  );

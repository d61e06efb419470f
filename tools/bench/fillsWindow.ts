import type { Page } from 'playwright-core';

/** Whether rows with these elements reach down to the window's end, for `timeUntil`. */
export const fillsWindow = (page: Page, selector: string) =>
  page.evaluateHandle(
    (selector) => () => {
      const last = [...document.querySelectorAll(selector)].at(-1)?.getBoundingClientRect();
      return last !== undefined && last.bottom > innerHeight - last.height * 2;
    },
    selector,
  );

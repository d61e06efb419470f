import type { Page } from 'playwright-core';

/** Shows whole weeks in the calendar, however many doctors of the demonstration stand side by side in them. */
export const showWeeks = (page: Page, userId: string | null) =>
  page.addInitScript(
    (key) => localStorage.setItem(key, '{"byAutoCount":{"1":7,"3":7,"5":7}}'),
    `user.${userId}/calendar.weekView.columns`,
  );

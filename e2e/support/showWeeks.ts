import type { Page } from 'playwright-core';

type Member = { user_id: string | null; organization_id: string | null };

/** Makes the calendar show whole weeks, as it does where one doctor works alone: there is room for all their days. */
export const showWeeks = (page: Page, { user_id, organization_id }: Member) =>
  page.addInitScript(
    ([key = '', crowds = '']) => localStorage.setItem(key, crowds),
    [
      `user.${user_id}/calendar.weekView.crowds`,
      JSON.stringify({ [organization_id ?? '']: { atOnce: 1, doctors: 1 } }),
    ],
  );

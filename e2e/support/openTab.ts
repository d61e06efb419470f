import type { Page } from 'playwright-core';

/** Another tab of the same browser, which shows the patients. */
export const openTab = async (page: Page): Promise<Page> => {
  const tab = await page.context().newPage();
  await tab.goto('/patients');
  await tab.getByTestId('patients').waitFor();
  return tab;
};

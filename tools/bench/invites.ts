import type { Page } from 'playwright-core';
import { measureOpening, waitForRest } from './openings.ts';
import type { Line } from './printTable.ts';

const RUNS = 7;
const LIMIT_MS = 100;

/** From the press on their tab to the invitations of a clinic that has closed hundreds. */
export const measureInvites = async (page: Page): Promise<Line> => {
  const members = page.getByTestId('team-tab-members');
  const wanted = '[data-testid^=share-invite-]';
  await page.goto('/settings/team/members');
  await page.locator('[data-testid^=member-]').first().waitFor();
  await waitForRest(page);
  const times: number[] = [];
  for (let run = 0; run < RUNS; run++) {
    times.push(await measureOpening(page, { control: page.getByTestId('team-tab-invites'), wanted }));
    await members.click();
    await page.locator(wanted).first().waitFor({ state: 'detached' });
  }
  const value = times.sort((a, b) => a - b)[Math.floor(RUNS / 2)];
  return { name: 'the invitations, with 300 closed ones', unit: 'ms', limit: LIMIT_MS, value };
};

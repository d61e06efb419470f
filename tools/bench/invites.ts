/*
 * Switches between two tabs of the team's settings and times the one with the invitations. The
 * page is loaded just once; each run presses the tab, waits until the rows fill the window and
 * goes back to the members.
 */
import type { Page } from 'playwright-core';
import { fillsWindow } from './fillsWindow.ts';
import { medianOf } from './medianOf.ts';
import { waitForRest } from './openings.ts';
import type { Line } from './printTable.ts';
import { PRESS_MS, timeUntil } from './timeUntil.ts';

/**
 * The median of these runs is reported, so a single slow one doesn't decide.
 */
const RUNS = 7;
const LIMIT_MS = 100;

/** Times the invitations of a clinic, hundreds of them closed, from the press on their tab. */
export const measureInvites = async (page: Page): Promise<Line> => {
  const members = page.getByTestId('team-tab-members');
  const wanted = '[data-testid^=invite-menu-]';
  await page.goto('/settings/team/members');
  await page.locator('[data-testid^=member-]').first().waitFor();
  await waitForRest(page);
  const times: number[] = [];
  for (let run = 0; run < RUNS; run++) {
    const isShown = await fillsWindow(page, wanted);
    const press = () => page.getByTestId('team-tab-invites').click({ delay: PRESS_MS });
    times.push(await timeUntil(page, { event: 'click', press, isShown, what: 'Opening the invitations' }));
    await members.click();
    // The rows must be gone before the next run. Otherwise `fillsWindow` would be true before the
    // press, and the time would mean nothing.
    await page.locator(wanted).first().waitFor({ state: 'detached' });
    await waitForRest(page);
  }
  return { name: 'the invitations, with 300 closed ones', unit: 'ms', limit: LIMIT_MS, value: medianOf(times) };
};

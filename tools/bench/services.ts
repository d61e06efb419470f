/*
 * Times two things in the page: how long the services take to appear after a press in the
 * settings' menu, and how long the search takes to mark what was typed after each further letter.
 * For both, a predicate that lives in the page tells `timeUntil` when the result is there. The
 * query behind the list is exported, so that it can be timed apart from the screen.
 */
import type { Page } from 'playwright-core';
import { createBuildServicesQuery } from '../../apps/clinic/src/records/services/list/createBuildServicesQuery.ts';
import { builder, toQuery } from '../../e2e/support/compileQuery.ts';
import { medianOf } from './medianOf.ts';
import { waitForRest } from './openings.ts';
import type { Line } from './printTable.ts';
import { PRESS_MS, timeUntil } from './timeUntil.ts';

const RUNS = 7;
const OPENING_LIMIT_MS = 100;
const LETTER_LIMIT_MS = 50;
const WORD = 'اسنان';

export const servicesQuery = (organizationId: string) => toQuery(createBuildServicesQuery(organizationId)(builder));

/** Times the clinic's price list from the press in the settings' menu, and each letter of its search. */
export const measureServices = async (page: Page): Promise<Line[]> => {
  const openings: number[] = [];
  for (let run = 0; run < RUNS; run++) {
    // Going back to another settings page each time means that every run has to open the services
    // anew.
    await page.goto('/settings/wallets');
    const control = page.getByRole('link', { name: 'الخدمات' });
    await control.waitFor();
    await waitForRest(page);
    // The outer function runs in the page and returns the inner one, so the handle refers to a
    // predicate to be called there. At least six rows must exist before the list counts as shown.
    const isShown = await page.evaluateHandle(
      () => () => document.querySelectorAll('[data-testid^=edit-service-]').length > 5,
    );
    const press = () => control.click({ delay: PRESS_MS });
    openings.push(await timeUntil(page, { event: 'click', press, isShown, what: 'Opening the services' }));
  }

  const letters: number[] = [];
  const search = page.getByTestId('service-search');
  for (let run = 0; run < RUNS; run++) {
    for (let length = 1; length <= WORD.length; length++) {
      // The typed letters are marked in what they find; joiners keep them connected with the rest of the word.
      const typed = WORD.slice(0, length);
      // The length goes in as an argument, because code in the page cannot see variables of this
      // process. Comparing lengths tells new marks from those of the letter before: after the
      // third letter, a mark of two letters does not count.
      const isShown = await page.evaluateHandle(
        (length) => () =>
          [...document.querySelectorAll('[data-testid^=service-] .font-semibold')].some(
            ({ textContent }) => textContent?.replaceAll('\u200d', '').length === length,
          ),
        length,
      );
      const press = () => search.fill(typed);
      letters.push(await timeUntil(page, { event: 'input', press, isShown, what: `Finding ${typed}` }));
    }
    await search.fill('');
  }
  // The median of the search covers 35 times, five letters in each of seven runs.
  return [
    { name: 'the price list', unit: 'ms', limit: OPENING_LIMIT_MS, value: medianOf(openings) },
    { name: 'a letter of its search', unit: 'ms', limit: LETTER_LIMIT_MS, value: medianOf(letters) },
  ];
};

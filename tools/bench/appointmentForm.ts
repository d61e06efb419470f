/*
 * Opens the appointment form on a patient's page again and again, and reports median times in
 * milliseconds beside their limits. The first loop reloads the page before each opening, so it
 * times a cold form. The second stays on the page for warm openings, and in each it also changes
 * the date and times the new suggestions. Both close the form at the end of a round, since the
 * next one starts from the button.
 */
import type { Page } from 'playwright-core';
import { medianOf } from './medianOf.ts';
import { measureOpening, waitForRest } from './openings.ts';
import type { Line } from './printTable.ts';

const RUNS = 7;
const OPENING_LIMIT_MS = 100;
const SUGGESTIONS_LIMIT_MS = 150;
const SUGGESTION = 'start-suggestion-';

/** Times what somebody waits for who books an appointment on the page of a patient. */
export const measureAppointmentForm = async (page: Page): Promise<Line[]> => {
  const field = (name: string) => page.getByTestId(name);
  const control = page.getByRole('button', { name: 'موعد جديد' });
  await control.waitFor();
  await waitForRest(page);
  const opening = { control, wanted: '[data-testid=appointment-notes]' };
  const close = async () => {
    await page.keyboard.press('Escape');
    await field('appointment-form').waitFor({ state: 'detached' });
  };
  const firstOpenings: number[] = [];
  for (let run = 0; run < RUNS; run++) {
    await page.reload();
    await control.waitFor();
    await waitForRest(page);
    firstOpenings.push(await measureOpening(page, opening));
    await close();
  }
  const [openings, suggestions]: [number[], number[]] = [[], []];
  for (let run = 0; run < RUNS; run++) {
    openings.push(await measureOpening(page, opening));
    // The ids of suggestions end in a time in milliseconds. `start-suggestion-1700000000000`
    // matches because its number starts with 1, and cutting off the prefix leaves that number for
    // `Date`.
    const last = await page.locator(`[data-testid^=${SUGGESTION}1]`).last().getAttribute('data-testid');
    const day = new Date(Number(last?.slice(SUGGESTION.length)));
    // Kept so that the field can be put back to it before the form is closed.
    const suggested = await field('appointment-date').inputValue();
    // The date is the slowest field to change: another day has to be read.
    suggestions.push(
      await measureOpening(page, {
        control: field('appointment-date'),
        text: `${day.getDate()}/${day.getMonth() + 1}/${day.getFullYear()}`,
        wanted: '[data-testid=start-suggestions-times]',
      }),
    );
    // Otherwise the form would ask whether the change may be lost.
    await field('appointment-date').fill(suggested);
    await close();
  }
  return [
    {
      name: 'the form of a new appointment, the first time after a reload',
      unit: 'ms',
      limit: OPENING_LIMIT_MS,
      value: medianOf(firstOpenings),
    },
    { name: 'the form of a new appointment', unit: 'ms', limit: OPENING_LIMIT_MS, value: medianOf(openings) },
    {
      name: 'suggested times after a change in it',
      unit: 'ms',
      limit: SUGGESTIONS_LIMIT_MS,
      value: medianOf(suggestions),
    },
  ];
};

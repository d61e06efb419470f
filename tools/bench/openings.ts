/*
 * Times how long parts of the application take to appear after a press or after typing. The basic
 * measurement notes in the page how many elements match a selector, then acts and waits until
 * there are more. The treatment form is measured with it step by step on a single page, where each
 * step relies on what the one before left open. Whatever a run opens is closed again before the
 * next run, outside the measured time.
 */
import type { Locator, Page } from 'playwright-core';
import { withDeadline } from '../../apps/clinic/src/library/session/deadlines.ts';
import { dataSystemOf } from '../../e2e/support/dataSystemOf.ts';
import { medianOf } from './medianOf.ts';
import type { Line } from './printTable.ts';
import { PATIENCE_MS, PRESS_MS, timeUntil } from './timeUntil.ts';

const RUNS = 7;
const LIMIT_MS = 100;

export type Opening = {
  /** What is pressed, or typed into. */
  control: Locator;
  /** What is typed into the control; without it, the control is pressed. */
  text?: string;
  /** Selects the last thing to appear. One more than before counts: what was opened earlier may still lie beneath. */
  wanted: string;
};

/** Waits until the page requests nothing more: once it rests, it prefetches what may be opened later. */
export const waitForRest = (page: Page) => {
  // Compares the number of requests with that of a second ago, and starts at -1 so that at least
  // one second passes. With 40 requests at first, then 43 and 43 again, it ends after two seconds.
  const rest = page.evaluate(async () => {
    const count = () => performance.getEntriesByType('resource').length;
    for (let before = -1; before < count(); ) {
      before = count();
      await new Promise((resolve) => setTimeout(resolve, 1000));
    }
  });
  // An evaluation in the page has no time limit of its own, so a page that keeps requesting would
  // hold up the run.
  return withDeadline(rest, PATIENCE_MS, `Reading ahead on ${page.url()}`);
};

/** How long something takes to open, in milliseconds. */
export const measureOpening = async (page: Page, { control, text, wanted }: Opening): Promise<number> => {
  // The returned function stays in the page together with its count, so it has to be made before
  // the press. With one form already there, it turns true at the second.
  const isShown = await page.evaluateHandle((wanted) => {
    const count = () => document.querySelectorAll(wanted).length;
    const before = count();
    return () => count() > before;
  }, wanted);
  return timeUntil(page, {
    event: text ? 'input' : 'click',
    // Filling raises an input event, while a click is raised only when the button is released. An
    // empty text counts as none and leads to a press.
    press: () => (text ? control.fill(text) : control.click({ delay: PRESS_MS })),
    isShown,
    what: `Opening ${wanted}`,
  });
};

/** Times what somebody waits for who records a treatment, on the page of a patient who has some. */
export const measureTreatmentForm = async (page: Page): Promise<Line[]> => {
  const field = (name: string) => page.getByTestId(name);
  const lines: Line[] = [];
  // Preparing and closing stay outside the measured time. Closing has to wait until the element is
  // gone, or the next run would count it as already there. Of seven runs the fourth fastest is
  // reported.
  const add = async (
    name: string,
    opening: Opening,
    close: () => Promise<unknown>,
    prepare?: () => Promise<unknown>,
  ) => {
    const times: number[] = [];
    for (let run = 0; run < RUNS; run++) {
      await prepare?.();
      times.push(await measureOpening(page, opening));
      await close();
    }
    lines.push({ name, unit: 'ms', limit: LIMIT_MS, value: medianOf(times) });
  };
  const closeForm = async () => {
    await page.keyboard.press('Escape');
    await field('treatment-form').waitFor({ state: 'detached' });
  };
  const form = '[data-testid=treatment-notes]';
  const row = page.locator('[data-testid^=treatment-row-]').first();
  await row.waitFor();
  await waitForRest(page);
  await add('the form of a new treatment', { control: field('add-treatment-button'), wanted: form }, closeForm);
  const stored = { control: field('treatment-row-menu-edit'), wanted: form };
  // The edit entry is reached through the row's menu, which has to be opened anew for each run.
  await add('the form of a stored treatment', stored, closeForm, () => field('treatment-row-menu').first().click());

  // This form stays open for the services and the teeth, until the last step closes it.
  await field('add-treatment-button').click();
  const services = { control: field('treatment-service'), wanted: '[data-testid^=treatment-service-option-]' };
  const closeList = async () => {
    await page.keyboard.press('Escape');
    await field('treatment-service-search').waitFor({ state: 'detached' });
  };
  await add('the list of services', services, closeList);
  const system = await dataSystemOf(page);
  // Takes a real name from the device's own database, the last in order. The service must not be
  // in the unfiltered list: the measurement waits for one more match, and clearing the search has
  // to make it vanish.
  const [last] = await system.evaluate(({ powersync }) =>
    powersync.getAll<{ id: string; name: string }>(
      `select treatment_type_id as id, name from treatment_type_organization_customizations
      where name is not null and not archived order by name desc limit 1`,
    ),
  );
  // Opened once for all searches, which only clear the field between runs.
  await services.control.click();
  const search = field('treatment-service-search');
  const found = { control: search, text: last?.name, wanted: `[data-testid=treatment-service-option-${last?.id}]` };
  await add('a service found by its name', found, async () => {
    await search.fill('');
    await page.locator(found.wanted).waitFor({ state: 'detached' });
  });
  await closeList();
  const teeth = { control: field('teeth-field'), wanted: '[data-testid=tooth-Tooth11]' };
  await add('the teeth to choose from', teeth, async () => {
    await field('teeth-cancel').click();
    await field('teeth-cancel').waitFor({ state: 'detached' });
  });
  await closeForm();
  return lines;
};

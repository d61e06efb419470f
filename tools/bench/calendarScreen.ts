import type { Page } from 'playwright-core';
import { medianOf } from './medianOf.ts';
import { measureOpening, waitForRest } from './openings.ts';
import type { Line } from './printTable.ts';
import { timeUntil } from './timeUntil.ts';

const RUNS = 5;
/** For the largest clinic, with some 640 appointments a week. */
const OPENING_LIMIT_MS = 500;
const CHANGE_LIMIT_MS = 150;
/** The height of an hour at the usual zoom, in points. */
const HOUR = 100;

const SHOWN = '[data-testid=calendar] [data-block]:not([aria-hidden=true] *)';

/** The time from the end of a press to the frame in which other items are shown, or one has moved. */
const timeToChange = async (page: Page, event: 'click' | 'pointerup', press: () => Promise<unknown>) => {
  const isShown = await page.evaluateHandle((shown) => {
    const read = () =>
      [...document.querySelectorAll<HTMLElement>(shown)]
        .map((block) => `${block.dataset.block} ${block.getBoundingClientRect().top}`)
        .join();
    let before: string | undefined;
    return () => {
      before ??= read();
      return read() !== before;
    };
  }, SHOWN);
  return timeUntil(page, { event, press, isShown, what: 'A change in the calendar' });
};

/**
 * The middle of an appointment that lies whole in sight, with an hour of room above it and two below. The calendar opens
 * at the present hour, which in the evening has none.
 */
const findBlock = (page: Page) =>
  page.evaluate(
    ({ shown, room }) => {
      const grid = document.querySelector('[data-testid=calendar]')?.getBoundingClientRect();
      for (const block of document.querySelectorAll<HTMLElement>(shown)) {
        // The ids of all other items begin with their kind: some lie behind appointments, or can't be moved.
        if (!/^[0-9a-f]{8}-/.test(block.dataset.block ?? '')) continue;
        block.scrollIntoView({ block: 'center' });
        const { x, y, width, height, top, bottom } = block.getBoundingClientRect();
        if (grid && top > grid.top + room && bottom < grid.bottom - 2 * room && height > 20)
          return { x: x + width / 2, y: y + height / 2 };
      }
      return undefined;
    },
    { shown: SHOWN, room: HOUR },
  );

/** Times the clinic's calendar: opened from its tab, turned to another week, and with an appointment moved. */
export const measureCalendarScreen = async (page: Page): Promise<Line[]> => {
  const [openings, turns, moves]: [number[], number[], number[]] = [[], [], []];
  for (let run = 0; run < RUNS; run++) {
    await page.goto('/patients');
    await page.getByTestId('patients').waitFor();
    await waitForRest(page);
    openings.push(await measureOpening(page, { control: page.getByTestId('tab-appointments'), wanted: SHOWN }));
    await waitForRest(page);
    turns.push(await timeToChange(page, 'click', () => page.getByRole('button', { name: 'السابق' }).click()));
    await waitForRest(page);

    // The day before a Saturday is free.
    if (!(await findBlock(page))) await page.getByRole('button', { name: 'السابق' }).click();
    await waitForRest(page);
    const block = await findBlock(page);
    if (!block) throw new Error('Nothing lies in sight');
    const { x, y } = block;
    const drag = async (from: number, to: number) => {
      await page.mouse.move(x, from);
      await page.mouse.down();
      await page.mouse.move(x, to, { steps: 5 });
    };
    await drag(y, y + HOUR);
    moves.push(await timeToChange(page, 'pointerup', () => page.mouse.up()));
    // Back to where it was: the clinic stays as it is for the next run.
    await drag(y + HOUR, y);
    await page.mouse.up();
  }
  return [
    { name: 'the calendar opened for the first time', unit: 'ms', limit: OPENING_LIMIT_MS, value: medianOf(openings) },
    { name: 'another week of it', unit: 'ms', limit: OPENING_LIMIT_MS, value: medianOf(turns) },
    { name: 'an appointment moved by hand', unit: 'ms', limit: CHANGE_LIMIT_MS, value: medianOf(moves) },
  ];
};

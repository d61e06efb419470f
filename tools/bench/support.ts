/*
 * Measures how long the browser needs to show a very long conversation once its data has arrived,
 * leaving out the network. Each of the runs reloads the support page, waits for it to rest, starts
 * a watcher in the page and then clicks the conversation's row. The watcher takes the end of the
 * response from the browser's resource timings, and the median goes into the table.
 */
import type { Page } from 'playwright-core';
import { withDeadline } from '../../apps/clinic/src/library/session/deadlines.ts';
import { SMALL_TALK } from '../../apps/server/src/demo/content/supportTalks.ts';
import { medianOf } from './medianOf.ts';
import { waitForRest } from './openings.ts';
import type { Line } from './printTable.ts';
import { PATIENCE_MS } from './timeUntil.ts';

const RUNS = 5;
const LIMIT_MS = 300;

/** Times a very long conversation from its last byte to the frame that shows its end. */
export const measureSupport = async (page: Page): Promise<Line> => {
  const last = SMALL_TALK.at(-1)?.[1] ?? '';
  const times: number[] = [];
  for (let run = 0; run < RUNS; run++) {
    await page.goto('/settings/support');
    const row = page.getByText(last);
    await row.waitFor();
    await waitForRest(page);
    const shown = await page.evaluateHandle((last) => {
      // Drops earlier requests, so that the entry found below belongs to a request made from here
      // on.
      performance.clearResourceTimings();
      const count = () => document.body.textContent?.split(last).length ?? 0;
      // The row already shows the last message, so its mere presence proves nothing: a changed
      // count does.
      const before = count();
      const time = new Promise<number>((resolve) => {
        const look = () => {
          if (count() === before) return requestAnimationFrame(look);
          const arrived = performance
            .getEntriesByType('resource')
            .find(({ name }) => /\/conversations\/[^/]+$/.test(name)) as PerformanceResourceTiming | undefined;
          resolve(performance.now() - (arrived?.responseEnd ?? Number.NaN));
        };
        look();
      });
      // Wrapped in an object, as a bare promise would be awaited before the click.
      return { time };
    }, last);
    await row.click();
    const isShown = shown.evaluate(({ time }) => time);
    times.push(await withDeadline(isShown, PATIENCE_MS, 'Opening a long conversation'));
  }
  return {
    name: '2,000 messages with the support, once they have arrived',
    unit: 'ms',
    limit: LIMIT_MS,
    value: medianOf(times),
  };
};

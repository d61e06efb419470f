/*
 * Times the figures of the insights page for three periods in two ways. `measureFigures` builds
 * the statements itself and runs them in the page's database and in the native one, without the
 * screen. `measureInsights` presses the period in the real page and waits until the headline
 * changes. Both take their periods from one table, so their lines can be compared.
 */
import type { JSHandle, Page } from 'playwright-core';
import { NOW } from '../../apps/clinic/src/records/treatments/status/treatmentStatus.ts';
import { insightsStatements } from '../../apps/clinic/src/screens/insights/figures/createBuildInsightsQuery.ts';
import { createRangeForPeriod, rangeToDateRange } from '../../apps/clinic/src/screens/insights/period/periodRanges.ts';
import { builder, toQuery } from '../../e2e/support/compileQuery.ts';
import type { DataSystem } from '../../e2e/support/dataSystemOf.ts';
import { medianOf } from './medianOf.ts';
import type { openNativeDatabase } from './nativeDatabase.ts';
import { waitForRest } from './openings.ts';
import type { Line } from './printTable.ts';
import { measure, measureInPage } from './queries.ts';
import { PRESS_MS, timeUntil } from './timeUntil.ts';

/** `before`: the period that is left for it. On the first day of a month, a day has the same figures as the month. */
const PERIODS = [
  { name: 'a month', type: 'month', label: 'شهر', before: 'الكل', limit: 150 },
  { name: 'a year', type: 'year', label: 'سنة', before: 'الكل', limit: 500 },
  { name: 'all time', type: 'all', label: 'الكل', before: 'يوم', limit: 2000 },
] as const;
/**
 * Used for the runs of the queries as well as for the presses on each period.
 */
const RUNS = 5;

/** Times the queries behind all figures, one after the other. */
export const measureFigures = async (
  system: JSHandle<DataSystem>,
  native: ReturnType<typeof openNativeDatabase>,
  organizationId: string,
): Promise<Line[]> => {
  const lines: Line[] = [];
  for (const { name, type } of PERIODS) {
    const { start, end } = rangeToDateRange(createRangeForPeriod(type, 1));
    const { earned, others } = insightsStatements(builder, { organizationId, currency: 'USD', start, end, at: NOW });
    // Both statements count as one measurement, since the figures of a period need the two of
    // them.
    const queries = [toQuery(earned), toQuery(others)];
    lines.push({
      name: `the figures of ${name}`,
      unit: 'ms',
      value: await measureInPage(system, queries, RUNS),
      native: await measure(native.prepare(queries), RUNS),
    });
  }
  return lines;
};

/**
 * Times the figures from the press on their period. Before each press the application is reloaded with another period:
 * it keeps the rows of those that it has shown.
 */
export const measureInsights = async (page: Page): Promise<Line[]> => {
  // Opens the layer of periods and returns the button without pressing it. The caller decides
  // whether the press is just preparation or the one that is timed.
  const choose = async (label: string) => {
    await page.getByTestId('period').click();
    return page.getByTestId('period-layer').getByRole('button', { name: label, exact: true });
  };
  const headline = page.getByTestId('insights-headline');
  const lines: Line[] = [];
  for (const { name, label, before, limit } of PERIODS) {
    const times: number[] = [];
    for (let run = 0; run < RUNS; run++) {
      await page.goto('/insights');
      await headline.waitFor();
      // For a month, the page is first switched to all time and reloaded, and then the month is
      // pressed. For all time it is switched to a day instead, as the headline has to change for
      // the wait to end.
      await (await choose(before)).click();
      await page.getByTestId('period-layer').waitFor({ state: 'detached' });
      await page.reload();
      await headline.waitFor();
      await waitForRest(page);
      const isShown = await page.evaluateHandle(() => {
        const read = () => document.querySelector('[data-testid=insights-headline]')?.textContent;
        // The headline's text is remembered before the press, and any other text counts as the new
        // figures. This has to come after `waitForRest`, or a late change from loading could be
        // taken for the answer.
        const shown = read();
        return () => read() !== shown;
      });
      // The layer is opened before the clock starts, so only the press on the period itself is
      // timed.
      const button = await choose(label);
      times.push(
        await timeUntil(page, {
          event: 'click',
          press: () => button.click({ delay: PRESS_MS }),
          isShown,
          what: `Figures of ${name}`,
        }),
      );
    }
    lines.push({ name: `the figures of ${name}, from the press`, unit: 'ms', limit, value: medianOf(times) });
  }
  return lines;
};

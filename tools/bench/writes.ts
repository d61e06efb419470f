/*
 * Measures how long a row written to the local database takes to appear in the open list of
 * patients. The whole loop runs inside the page, so no traffic between Node and the browser is
 * timed. For comparison, a native database then runs an insert and the list's query.
 */
import type { JSHandle } from 'playwright-core';
import { withDeadline } from '../../apps/clinic/src/library/session/deadlines.ts';
import type { DataSystem } from '../../e2e/support/dataSystemOf.ts';
import type { openNativeDatabase } from './nativeDatabase.ts';
import type { Line } from './printTable.ts';
import { measure, recordListQuery } from './queries.ts';
import { PATIENCE_MS } from './timeUntil.ts';

/** Times a new patient from the local write to the list. The writes bypass the upload queue, and are removed again. */
export const measureWrites = async (
  system: JSHandle<DataSystem>,
  native: ReturnType<typeof openNativeDatabase>,
  organizationId: string,
): Promise<Line> => {
  const shown = system.evaluate(async ({ powersync }, organizationId) => {
    const times: number[] = [];
    for (let run = 0; run < 15; run++) {
      // Unique in each run, so that an earlier row cannot be taken for this one; the common start
      // serves the removal below.
      const name = `قياس${Math.random().toString(36).slice(2)}`;
      const now = new Date().toISOString();
      // Observes before the write, as the list could otherwise change unnoticed.
      const isShown = new Promise<void>((resolve) => {
        const observer = new MutationObserver(() => {
          if (!document.body.textContent?.includes(name)) return;
          observer.disconnect();
          // The text is in the document now; the next frame is awaited as well.
          requestAnimationFrame(() => resolve());
        });
        observer.observe(document.body, { subtree: true, childList: true, characterData: true });
      });
      const startedAt = performance.now();
      await powersync.execute(
        `insert into ps_data__patient_profiles (id, data)
        values (uuid(), json_object('organization_id', ?, 'first_name', ?, 'created_at', ?, 'updated_at', ?))`,
        [organizationId, name, now, now],
      );
      await isShown;
      times.push(performance.now() - startedAt);
      // Lets the page settle between runs, outside the measured time.
      await new Promise((resolve) => setTimeout(resolve, 200));
    }
    await powersync.execute(`delete from ps_data__patient_profiles where data ->> 'first_name' glob 'قياس*'`);
    // The median of 15: seven times lie before index 7 and seven after it.
    return times.sort((a, b) => a - b)[7] ?? Number.NaN;
  }, organizationId);
  // One deadline covers all 15 runs, whose pauses alone take 3 seconds.
  const value = await withDeadline(shown, PATIENCE_MS, 'Showing what was written');
  const nativeWrite = native.prepare([
    { sql: 'insert into patient_profiles (id, organization_id) values (hex(randomblob(16)), ?)', parameters: [''] },
    await recordListQuery(system, 'patient_profiles'),
  ]);
  return { name: 'a local write on screen', unit: 'ms', limit: 70, value, native: await measure(nativeWrite) };
};

/*
 * Writes sixty patients from two tabs of one person and from a colleague's page, while the server
 * stops and starts and tabs are reloaded or replaced. Each write goes into the page's own
 * database, and `written` collects the names that must turn up. In the end the server must have as
 * many patients, all three pages must have just these names, and each page's database must pass
 * SQLite's check.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { makeRandom } from '../../apps/server/src/sampleClinics/random.ts';
import { type Clinic, openClinic } from '../support/clinic.ts';
import { dataSystemOf } from '../support/dataSystemOf.ts';
import { openTab } from '../support/openTab.ts';
import { chooseSeeds } from './chooseSeeds';

const STEPS = 60;

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

/** The patients that this test wrote, as a page's own database has them. */
const readNames = async (page: Page, seed: number) =>
  (await dataSystemOf(page)).evaluate(
    async ({ powersync }, seed) =>
      (
        await powersync.getAll<{ name: string }>(
          "select first_name || ' ' || last_name as name from patient_profiles where last_name = ? order by 1",
          [`${seed}`],
        )
      ).map(({ name }) => name),
    seed,
  );

it.each(chooseSeeds([1]))(
  'keeps what two tabs and a colleague write while tabs and server come and go (CHAOS_SEED=%i)',
  async (seed) => {
    const random = makeRandom(seed);
    const { server } = clinic;
    const [first, colleague] = await Promise.all([clinic.signIn('owner'), clinic.signIn('assistant')]);
    const pages = [first, await openTab(first), colleague] as [Page, Page, Page];
    const organizationId = server.services.rows.find('organizations', { name: 'عيادة الياسمين' })[0]?.id ?? '';
    // Decides whether the next trouble with the server is a stop or a restart, and whether it must
    // be started after the loop.
    let isUp = true;
    const written = new Set<string>();

    const write = async (page: Page, name: string) => {
      const system = await dataSystemOf(page);
      await system.evaluate(
        ({ powersync }, [organization, name, seed]) =>
          powersync.execute(
            'insert into patient_profiles (id, organization_id, first_name, last_name) values (uuid(), ?, ?, ?)',
            [organization, name, seed],
          ),
        [organizationId, name, `${seed}`] as const,
      );
      // With seed 1, step 7 is noted as `مريض 7 1`, the way `readNames` joins first and last name.
      written.add(`${name} ${seed}`);
    };
    const troubles = [
      async () => {
        await (isUp ? server.stop() : server.restart());
        isUp = !isUp;
      },
      () => pages[random.whole(0, 2)]?.reload(),
      async () => {
        await pages[1].close();
        // The new tab takes the old one's place, so later steps write in it and the end checks it.
        pages[1] = await openTab(first);
      },
    ];
    for (let step = 0; step < STEPS; step++) {
      await write(random.pick(pages), `مريض ${step}`);
      if (random.chance(0.15)) await random.pick(troubles)();
    }
    if (!isUp) await server.restart();

    // Sorted by character codes, as SQLite does: step 10 comes before step 2 on both sides.
    const expected = [...written].sort();
    // The server comes first, since a page can get the others' patients only from there.
    await expect
      .poll(() => server.services.rows.find('patient_profiles', { last_name: `${seed}` }).length)
      .toBe(expected.length);
    for (const page of pages) {
      await expect.poll(() => readNames(page, seed)).toEqual(expected);
      const check = await (await dataSystemOf(page)).evaluate(({ powersync }) =>
        powersync.readLock(async (tx) => {
          // The check itself doesn't notice that another tab has changed the index of names; a search does.
          await tx.getAll("select id from fts_patient_profiles where fts_patient_profiles match 'x'");
          return tx.getAll('pragma quick_check');
        }),
      );
      expect(check).toEqual([{ quick_check: 'ok' }]);
    }
    await Promise.all([first.context().close(), colleague.context().close()]);
  },
);

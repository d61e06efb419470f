/*
 * Runs the tracker on a test database and imitates the engine's staged download by writing to
 * `ps_sync_state`. New memberships and rights wake the tracker through its watch on their tables,
 * whereas the end of a download reaches it through the captured status listeners. The database,
 * the listeners and the counter `now` are shared, so each step of the test builds on those before
 * it and their order matters.
 */
import type { SyncStatus } from '@powersync/common';
import { afterAll, expect, it, vi } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { isClinicComplete, trackCompleteRights } from './trackCompleteRights';

const { powersync, db, insert } = await openTestDatabase();
const closed = new AbortController();
afterAll(async () => {
  closed.abort();
  await powersync.close();
});

const tellStatus: ((lastSyncedAt: Date) => void)[] = [];
// Keeps each tracker's callback instead of registering it, so a status comes only from
// `putInPlace`. Its date must be new each time, as the tracker ignores a `lastSyncedAt` that it
// has already seen.
vi.spyOn(powersync, 'registerListener').mockImplementation(({ statusChanged }) => {
  tellStatus.push((lastSyncedAt) => statusChanged?.({ lastSyncedAt } as SyncStatus));
  return () => {};
});

let now = 0;
/** Notes, as the engine does, that all rows up to a priority have arrived; by default, that all rows have. */
const putInPlace = async (stage = 2 ** 31 - 1) => {
  // Only lower stages are removed. Stage 100 after a complete download therefore stands beside
  // 2147483647, the minimum falls to 100, and the download counts as incomplete again.
  await powersync.execute('delete from ps_sync_state where priority < ?', [stage]);
  await powersync.execute('insert or replace into ps_sync_state values (?, ?)', [stage, ++now]);
  if (stage === 2 ** 31 - 1) for (const tell of tellStatus) tell(new Date(now));
};
const join = (clinic: string) =>
  insert('user_organization_associations', { id: `rana in ${clinic}`, user_id: 'rana', organization_id: clinic });
const allow = (clinic: string, resource: string, action = 'read') =>
  insert('resolved_permissions', {
    id: `${clinic} ${resource} ${action}`,
    user_id: 'rana',
    organization_id: clinic,
    resource,
    action,
  });

it('knows of which clinics rows are still to come, after joining one and after a new right, also after a restart', async () => {
  const open = () => {
    const rights = trackCompleteRights('rana');
    rights.follow(powersync, db, closed.signal);
    return rights.completeRights$;
  };
  const complete$ = open();
  const isComplete = async (orgId: string) => {
    const held = await db.selectFrom('resolved_permissions').selectAll().where('organization_id', '=', orgId).execute();
    const list = () => held.map(({ resource, action }) => ({ on: resource ?? '', action: action ?? '' }));
    return isClinicComplete(complete$.peek(), { orgId, list });
  };
  const expectComplete = (clinics: object) =>
    vi.waitFor(async () =>
      expect({ noor: await isComplete('noor'), light: await isComplete('light') }).toEqual(clinics),
    );
  // For steps after which nothing may change: `waitFor` would succeed at once, before the tracker
  // had looked.
  const aMoment = () => new Promise((resolve) => setTimeout(resolve, 60));

  // The first sync has a flag of its own.
  await join('noor');
  await allow('noor', 'patients');
  await putInPlace(100);
  await aMoment();
  expect(complete$.peek()).toBeNull();
  await putInPlace();
  await vi.waitFor(() => expect(complete$.peek()).toEqual(['noor patients.read']));

  await putInPlace(100);
  await join('light');
  await allow('light', 'patients');
  await aMoment();
  await expectComplete({ noor: true, light: false });
  // A second tracker for the same user acts as the restart: it shows the persisted list before its
  // own first look has finished.
  expect(open().peek()).toEqual(['noor patients.read']);
  await putInPlace(200);
  await aMoment();
  await expectComplete({ noor: true, light: false });
  await putInPlace();
  await expectComplete({ noor: true, light: true });

  await putInPlace(100);
  await allow('noor', 'transactions');
  // A further right to rows that are already here needs no download.
  await allow('light', 'patients', 'add');
  await aMoment();
  await expectComplete({ noor: false, light: true });
  await putInPlace();
  await expectComplete({ noor: true, light: true });
});

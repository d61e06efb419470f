/*
 * Plays a staged download to the tracker and checks which clinics it lists as incomplete. Stages
 * are rows in `ps_sync_state`; rights and memberships are inserted into the watched tables, and
 * the last stage is announced through captured listeners. The steps share one database and must
 * run in this order, since each compares new rights with those remembered at the last complete
 * stage.
 */
import type { SyncStatus } from '@powersync/common';
import { afterAll, expect, it, vi } from 'vitest';
import { openTestDatabase } from '../../../test/openTestDatabase';
import { trackIncompleteClinics } from './trackIncompleteClinics';

const { powersync, db, insert } = await openTestDatabase();
const closed = new AbortController();
afterAll(async () => {
  closed.abort();
  await powersync.close();
});

const tellStatus: ((lastSyncedAt: Date) => void)[] = [];
vi.spyOn(powersync, 'registerListener').mockImplementation(({ statusChanged }) => {
  tellStatus.push((lastSyncedAt) => statusChanged?.({ lastSyncedAt } as SyncStatus));
  return () => {};
});

let now = 0;
/** What the engine notes when a stage is in its place; without a number, the last one. */
const putInPlace = async (stage = 2 ** 31 - 1) => {
  // A later stage replaces the lower ones. After the last, a single row is left and the minimum is
  // 2147483647; a new stage 100 beside it makes the minimum 100, so rows are awaited again.
  await powersync.execute('delete from ps_sync_state where priority < ?', [stage]);
  await powersync.execute('insert or replace into ps_sync_state values (?, ?)', [stage, ++now]);
  if (stage === 2 ** 31 - 1) for (const tell of tellStatus) tell(new Date(now));
};
const join = (clinic: string) =>
  insert('user_organization_associations', { id: `rana in ${clinic}`, user_id: 'rana', organization_id: clinic });
const allow = (clinic: string, resource: string) =>
  insert('resolved_permissions', {
    id: `${clinic} ${resource}`,
    user_id: 'rana',
    organization_id: clinic,
    resource,
    action: 'read',
  });

it('knows which clinics are still to come, after joining one and after a new right, also after a restart', async () => {
  const open = () => {
    const clinics = trackIncompleteClinics('rana');
    clinics.follow(powersync, db, closed.signal);
    return clinics.incompleteClinicIds$;
  };
  const incomplete$ = open();
  const becomes = (...clinics: string[]) => vi.waitFor(() => expect(incomplete$.peek()).toEqual(clinics));
  // The pause gives the tracker time to go wrong: an unchanged list would satisfy `waitFor`
  // immediately.
  const stays = async (...clinics: string[]) => {
    await new Promise((resolve) => setTimeout(resolve, 60));
    expect(incomplete$.peek()).toEqual(clinics);
  };

  // The first sync has a flag of its own.
  await join('noor');
  await allow('noor', 'patients');
  await putInPlace(100);
  await stays();
  await putInPlace();
  await stays();

  await putInPlace(100);
  await join('light');
  await allow('light', 'patients');
  await becomes('light');
  // The new tracker has not looked yet, so this list can only come from storage.
  expect(open().peek()).toEqual(['light']);
  await putInPlace(200);
  await stays('light');
  await putInPlace();
  await becomes();

  await putInPlace(100);
  await allow('noor', 'transactions');
  await becomes('noor');
  await putInPlace();
  await becomes();

  // A colleague's import comes in stages, too, but with it no right.
  await putInPlace(100);
  await insert('user_organization_associations', { id: 'sami', user_id: 'sami', organization_id: 'noor' });
  // The insert wakes the tracker, but it reads the rights of `rana` alone and finds none that it
  // doesn't remember.
  await stays();
});

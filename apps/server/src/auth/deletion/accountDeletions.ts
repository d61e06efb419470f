import { DAY_MS, HOUR_MS } from '@quorvelane/domain/durations';
import { perStore } from '../../store/perStore.ts';

export type AccountDeletion = { account_id: string; scheduled_for: string };
/** A clinic that goes with its only owner. */
export type ClinicDeletion = AccountDeletion & { organization_id: string };

const GRACE_DAYS = 30;

/** Which accounts their owners want deleted, and when; until then they may think better of it. */
export const accountDeletionsOf = perStore(({ sqlite, transaction }) => {
  const select = sqlite.prepare<[string], AccountDeletion>('select * from account_deletions where account_id = ?');
  const selectAll = sqlite.prepare<[], AccountDeletion>('select * from account_deletions order by scheduled_for');
  const schedule = sqlite.prepare('insert or replace into account_deletions values (?, ?)');
  const cancel = sqlite.prepare('delete from account_deletions where account_id = ? and scheduled_for > ?');
  const selectClinics = sqlite.prepare<[], ClinicDeletion>('select * from clinic_deletions');
  const addClinic = sqlite.prepare<ClinicDeletion>(
    'insert or replace into clinic_deletions values (@organization_id, @account_id, @scheduled_for)',
  );
  const removeClinic = sqlite.prepare('delete from clinic_deletions where organization_id = ?');

  return {
    find: (accountId: string) => select.get(accountId),
    list: () => selectAll.all(),
    schedule: (accountId: string): void => {
      // On the hour: the days that remain are whole ones for a while.
      const time = Math.ceil(Date.now() / HOUR_MS) * HOUR_MS + GRACE_DAYS * DAY_MS;
      transaction(() => schedule.run(accountId, new Date(time).toISOString()));
    },
    /** Does nothing once the day has come: part of the account may be gone. */
    cancel: (accountId: string) => void transaction(() => cancel.run(accountId, new Date().toISOString())),

    clinics: () => selectClinics.all(),
    addClinic: (deletion: ClinicDeletion) => void transaction(() => addClinic.run(deletion)),
    removeClinic: (organizationId: string) => void transaction(() => removeClinic.run(organizationId)),
  };
});

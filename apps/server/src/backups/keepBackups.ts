/*
 * Keeps the automatic copies of clinics going while the server runs. `keepBackups` settles what an
 * earlier run left unfinished, then looks at once and again every minute: `makeDueBackups` makes
 * the copies that are due, and `tidyBackups` follows. What is due is worked out from the stored
 * settings and `backup_records`, not from a timer, so a restart neither loses nor repeats a turn.
 * The function it returns stops the timer and ends the copies in work.
 */
import { DAY_MS, HOUR_MS } from '@quorvelane/domain/durations';
import { reportFailure } from '../http/reportFailure.ts';
import type { Services } from '../services.ts';
import { type BackupSettings, backupSettingsOf } from './backupSettings.ts';
import { copiesInWork } from './copiesInWork.ts';
import { findDrive } from './driveLinks.ts';
import { endInterrupted, makeBackup } from './makeBackup.ts';
import { tidyBackups } from './tidyBackups.ts';

const LOOK_EVERY_MS = 60_000;

const INTERVALS_MS = {
  one_hour: HOUR_MS,
  one_day: DAY_MS,
  one_week: 7 * DAY_MS,
  one_month: 30 * DAY_MS,
} as const satisfies Record<NonNullable<BackupSettings['interval']>, number>;

/**
 * Only automatic copies count, so one made by hand postpones nothing. With `one_month`, a success
 * rests for 30 days, but after a failure at 10:00 the next try is due at 11:00. A clinic without
 * an automatic copy is due at once.
 */
const isDue = ({ rows }: Services, organizationId: string, interval: BackupSettings['interval'], now: Date) => {
  if (!interval) return false;
  const last = rows
    .find('backup_records', { organization_id: organizationId, trigger_type: 'automatic' })
    .sort((one, other) => String(other.created_at).localeCompare(String(one.created_at)))[0];
  // A failed one is made up for soon: the next regular one may be a month away.
  const rest = last?.status === 'failed' ? HOUR_MS : INTERVALS_MS[interval];
  return !last?.created_at || now.getTime() - Date.parse(last.created_at) >= rest;
};

/** Makes the copies whose time has come: one for each clinic, however many were missed. */
export const makeDueBackups = async (services: Services, now = new Date()): Promise<void> => {
  for (const { organizationId, interval, destination } of backupSettingsOf(services.store).list()) {
    if (!isDue(services, organizationId, interval, now)) continue;
    const drive = findDrive(services, organizationId);
    // Without a usable Drive the copy goes to the server's storage, so the clinic still gets one.
    const isForDrive = destination === 'google_drive' && drive && !drive.needs_consent;
    try {
      await makeBackup(services, {
        organizationId,
        destination: isForDrive ? 'google_drive' : 'supabase_storage',
        trigger: 'automatic',
        now,
      });
    } catch (error) {
      // Once the signal is aborted, `copy` throws for every further clinic, so the loop ends here
      // and reports no failure.
      if (copiesInWork(services.store).signal.aborted) return;
      reportFailure("Copying a clinic's data", error);
    }
  }
};

/** Copies the data of clinics as often as they want, and lets old copies go; returns what ends it. */
export const keepBackups = (services: Services): (() => Promise<void>) => {
  const copies = copiesInWork(services.store);
  let isLooking = false;
  const look = async () => {
    // A look may take longer than a minute. The ticks that come meanwhile are dropped, not queued.
    if (isLooking) return;
    isLooking = true;
    try {
      await makeDueBackups(services);
      if (!copies.signal.aborted) await tidyBackups(services);
    } catch (error) {
      if (!copies.signal.aborted) reportFailure('Tidying the copies of clinics', error);
    }
    isLooking = false;
  };
  // Has to come before the first look: later, the list of begun copies could hold one that is
  // being made right now, and it would be written off.
  endInterrupted(services);
  void look();
  const looking = setInterval(look, LOOK_EVERY_MS).unref();
  return () => {
    clearInterval(looking);
    return copies.end();
  };
};

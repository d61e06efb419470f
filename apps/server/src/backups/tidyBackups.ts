import { readdir, rm } from 'node:fs/promises';
import { join } from 'node:path';
import { DAY_MS, HOUR_MS } from '@quorvelane/domain/durations';
import type { StoredRow } from '@quorvelane/domain/tables';
import { listDrive, removeFromDrive } from '../googleDrive/driveFiles.ts';
import type { Services } from '../services.ts';
import { ifThere } from '../store/ifThere.ts';
import { applyChange } from '../sync/applyChange.ts';
import { backupSettingsOf, type Retention } from './backupSettings.ts';
import { backupsBegunOf } from './backupsBegun.ts';
import { copiesFolder } from './copyFiles.ts';
import { driveLinksOf, findDrive } from './driveLinks.ts';

type Backup = StoredRow<'backup_records'>;

/** The application tells this time to whoever makes a copy for download. */
const DOWNLOAD_HOURS = 48;

const ageOf = ({ created_at }: Backup, now: Date) => now.getTime() - Date.parse(created_at ?? '');

/** Those of the copies, newest first, that the clinic no longer wants to keep. The newest always stays. */
const outdated = (backups: readonly Backup[], { policy, count, days }: Retention, now: Date): Backup[] => {
  if (policy === 'keep_all') return [];
  if (policy === 'count') return backups.slice(Math.max(1, count));
  return backups.slice(1).filter((backup) => ageOf(backup, now) > days * DAY_MS);
};

/** The copy stays in the clinic's list, but can't be downloaded any more. */
const withdraw = (services: Services, id: string, now: Date) =>
  services.store.transaction(() => {
    const backup = services.rows.read('backup_records', id);
    if (!backup) return;
    const row = { ...backup, download_available: 0, updated_at: now.toISOString() };
    applyChange(services, null, { table: 'backup_records', id, row });
  });

const tidyClinic = async (services: Services, organizationId: string, now: Date) => {
  const { store, rows } = services;
  const drive = findDrive(services, organizationId);
  const inDrive = new Set(drive ? (await listDrive(store, drive.subject)).map(({ id }) => id) : []);
  const backups = rows
    .find('backup_records', { organization_id: organizationId, status: 'succeeded' })
    .sort((one, other) => String(other.created_at).localeCompare(String(one.created_at)));
  const isForDownload = ({ download_available, trigger_type }: Backup) =>
    Boolean(download_available) && trigger_type === 'manual';
  const kept = backups.filter(
    (backup) => inDrive.has(backup.id) || (backup.download_available && !isForDownload(backup)),
  );
  // A number that was mistyped takes nothing away yet: copies make room only for newer ones.
  const settings = backupSettingsOf(store);
  const hasNewer = String(kept[0]?.created_at) > settings.savedAt(organizationId);
  for (const { id } of hasNewer ? outdated(kept, settings.read(organizationId).retention, now) : []) {
    if (drive && inDrive.has(id)) await removeFromDrive(store, drive.subject, id);
    store.transaction(() => applyChange(services, null, { table: 'backup_records', id, row: null }));
  }
  for (const backup of backups.filter(isForDownload)) {
    if (ageOf(backup, now) >= DOWNLOAD_HOURS * HOUR_MS) withdraw(services, backup.id, now);
  }
};

/**
 * Removes files without a copy that can be downloaded: those of deleted clinics, too. Copies without a file are offered
 * no longer: a restored server may lack some. In the demonstration, files are made once somebody wants them.
 */
const matchFiles = async (services: Services, now: Date) => {
  const { store, rows, publicly } = services;
  // Before the names are read: a copy is offered only once its file is there.
  const offered = publicly ? rows.find('backup_records', { download_available: 1 }) : [];
  const folder = copiesFolder(store);
  const names = new Set(await ifThere(readdir(folder)));
  for (const { id } of offered) if (!names.has(`${id}.zip`)) withdraw(services, id, now);
  for (const name of names) {
    const id = name.replace(/\.zip(\.part)?$/, '');
    const isInWork = backupsBegunOf(store)
      .list()
      .some((begun) => begun.id === id);
    if (!isInWork && !rows.read('backup_records', id)?.download_available)
      await rm(join(folder, name), { force: true });
  }
};

/** Lets copies go when their time is over, and with a deleted clinic all that is kept of it here. */
export const tidyBackups = async (services: Services, now = new Date()): Promise<void> => {
  const { store, rows } = services;
  for (const settings of [backupSettingsOf(store), driveLinksOf(store)]) {
    for (const organizationId of settings.clinics()) {
      if (!rows.read('organizations', organizationId)) settings.remove(organizationId);
    }
  }
  const clinics = new Set(rows.find('backup_records', { status: 'succeeded' }).map((backup) => backup.organization_id));
  for (const organizationId of clinics) if (organizationId) await tidyClinic(services, organizationId, now);
  await matchFiles(services, now);
};

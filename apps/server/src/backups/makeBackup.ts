import { randomUUID } from 'node:crypto';
import { rm } from 'node:fs/promises';
import type { Enum } from '@quorvelane/domain/enums';
import type { StoredRow } from '@quorvelane/domain/tables';
import { saveToDrive } from '../googleDrive/driveFiles.ts';
import { ApiError } from '../procedures/ApiError.ts';
import type { Services } from '../services.ts';
import { applyChange } from '../sync/applyChange.ts';
import type { BackupDestination } from './backupSettings.ts';
import { type BegunBackup, backupsBegunOf } from './backupsBegun.ts';
import { copiesInWork } from './copiesInWork.ts';
import { copyPath, makeCopyFile } from './copyFiles.ts';
import { copyName } from './copyName.ts';
import { driveLinksOf, findDrive } from './driveLinks.ts';

export type BackupOrder = {
  organizationId: string;
  destination: BackupDestination;
  trigger: Enum<'backup_trigger_type'>;
  /** Who asked for it; the history names them. */
  userId?: string;
  now?: Date;
};

type Outcome = Pick<StoredRow<'backup_records'>, 'status' | 'download_available' | 'table_count' | 'total_rows'>;

const FAILED: Outcome = { status: 'failed', download_available: 0, table_count: 0, total_rows: 0 };

/**
 * Adds a finished or failed copy to the clinic's list. One in work is not there: the page takes all but failed ones for
 * finished.
 */
const record = (
  { store, rows }: Pick<Services, 'store' | 'rows'>,
  { id, ...begun }: BegunBackup,
  outcome: Outcome,
  userId?: string,
) =>
  store.transaction(() => {
    backupsBegunOf(store).remove(id);
    // The clinic was deleted meanwhile, and `tidyBackups` removes the file.
    if (!rows.read('organizations', begun.organization_id)) return;
    const row = { ...begun, ...outcome, updated_at: new Date().toISOString() };
    const actor = userId ? { userId, batchId: randomUUID() } : null;
    applyChange({ store, rows }, actor, { table: 'backup_records', id, row });
  });

const consentLost = () =>
  new ApiError('PRECONDITION_FAILED', {}, 'لم يعد Google Drive يسمح بحفظ النسخ فيه. يلزم ربطه من جديد.');

/** The connected Drive that takes copies; throws what is to be done if there is none. */
export const requireDrive = (services: Pick<Services, 'store' | 'rows'>, organizationId: string) => {
  const drive = findDrive(services, organizationId);
  if (!drive) throw new ApiError('PRECONDITION_FAILED', {}, 'لا حساب Google Drive مرتبط بالعيادة. يلزم ربطه أولًا.');
  if (drive.needs_consent) throw consentLost();
  return drive;
};

const sendToDrive = async (services: Services, { id, organization_id, created_at }: BegunBackup) => {
  const { store, rows } = services;
  const links = driveLinksOf(store);
  const drive = requireDrive(services, organization_id);
  if (drive.copies_left === 0) {
    links.save({ ...drive, needs_consent: 1, copies_left: null });
    throw consentLost();
  }
  const name = copyName(rows, { organization_id, created_at });
  await saveToDrive(store, drive.subject, { id, name, path: copyPath(store, id) });
  if (drive.copies_left !== null) links.save({ ...drive, copies_left: drive.copies_left - 1 });
};

const copy = async (services: Services, order: BackupOrder): Promise<string> => {
  const { store } = services;
  const { organizationId, destination, trigger, userId, now = new Date() } = order;
  const { signal } = copiesInWork(store);
  signal.throwIfAborted();
  const begun: BegunBackup = {
    id: randomUUID(),
    organization_id: organizationId,
    destination_type: destination,
    trigger_type: trigger,
    created_at: now.toISOString(),
  };
  const isStored = destination === 'supabase_storage';
  backupsBegunOf(store).add(begun);
  try {
    const { tableCount, totalRows } = await makeCopyFile(store, { organizationId, backupId: begun.id }, signal);
    if (!isStored) await sendToDrive(services, begun);
    const content = { table_count: tableCount, total_rows: totalRows };
    record(services, begun, { status: 'succeeded', download_available: isStored ? 1 : 0, ...content }, userId);
    return begun.id;
  } catch (error) {
    await rm(copyPath(store, begun.id), { force: true });
    // What the server's end interrupts is left to `endInterrupted`, at the next start.
    if (!signal.aborted) record(services, begun, FAILED, userId);
    throw error;
  }
};

/** Copies a clinic's data and answers the id of the copy; one that fails is recorded, too. */
export const makeBackup = (services: Services, order: BackupOrder): Promise<string> =>
  copiesInWork(services.store).join(order.organizationId, `${order.destination}/${order.trigger}`, () =>
    copy(services, order),
  );

/**
 * For copies that the server's end interrupted. Who asked for one was told to look for it among the recent ones; the
 * schedule makes its own again.
 */
export const endInterrupted = (services: Services): void => {
  const begun = backupsBegunOf(services.store);
  for (const backup of begun.list()) {
    if (backup.trigger_type === 'manual') record(services, backup, FAILED);
    else begun.remove(backup.id);
  }
};

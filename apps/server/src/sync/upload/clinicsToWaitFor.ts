import { isSyncedTableName } from '@quorvelane/domain/tables';
import type { UploadTransaction } from '@quorvelane/domain/upload';
import type { Services } from '../../services.ts';
import { clinicOf, type ReadRow } from '../../store/clinicOf.ts';
import { foldedRows } from './foldedRows.ts';
import { waitingUploadsOf } from './waitingUploads.ts';

/** Counts only clinics that the user has belonged to: nobody else is told whether one is banned. */
const hasBannedClinic = ({ rows }: Services, userId: string): boolean =>
  rows
    .find('user_organization_associations', { user_id: userId })
    .some(({ organization_id }) => organization_id && rows.read('organizations', organization_id)?.banned_at);

/** The clinics whose rows a transaction changes. */
const clinicsIn = ({ rows, store }: Services, { changes }: UploadTransaction): Set<string> => {
  const sent = new Map<string, Record<string, unknown>>();
  for (const { table_name, id, value, previous } of changes) {
    const key = `${table_name}/${id}`;
    sent.set(key, { ...previous, ...sent.get(key), ...value, id });
  }
  const read: ReadRow = (table, id) =>
    rows.read(table, id) ?? sent.get(`${table}/${id}`) ?? rows.read(table, foldedRows(store).keptId(table, id));
  const clinics = new Set<string>();
  for (const { table_name: table, id } of changes) {
    const row = isSyncedTableName(table) && read(table, id);
    const clinic = row && clinicOf(read, table, row);
    if (clinic) clinics.add(clinic);
  }
  return clinics;
};

/**
 * The clinics that must all be open before a transaction can be judged; none if that can be done now. A transaction
 * waits for banned clinics of its sender, and behind the device's waiting uploads on which it builds.
 */
export const clinicsToWaitFor = (services: Services, userId: string, transaction: UploadTransaction): string[] => {
  const { rows, store } = services;
  const waiting = waitingUploadsOf(store);
  const isBehind = waiting.clinicsOf(userId, transaction).length > 0;
  if (!isBehind && !hasBannedClinic(services, userId)) return [];

  const clinics = clinicsIn(services, transaction);
  const isBanned = [...clinics].some(
    (id) =>
      rows.read('organizations', id)?.banned_at &&
      rows.find('user_organization_associations', { user_id: userId, organization_id: id }).length > 0,
  );
  const before = isBehind
    ? transaction.changes.flatMap((change) => waiting.clinicsBefore(userId, transaction, change))
    : [];
  return isBanned || before.length > 0 ? [...new Set([...clinics, ...before])] : [];
};

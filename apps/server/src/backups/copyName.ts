import type { StoredRow } from '@quorvelane/domain/tables';
import { zoneOf } from '@quorvelane/reminder-messages';
import type { Rows } from '../store/rows.ts';

/** What no file system may have in a name. */
const FORBIDDEN = /[\\/:*?"<>|\p{Cc}\p{Cf}]+/gu;

/** File systems take 255 bytes: four a letter at most, and the date. */
const MAX_CLINIC_LETTERS = 50;

/**
 * The copy as a file: "2026-12-27 18-05 عيادة الياسمين.zip", by the clinic's clock. Behind Arabic letters, the date
 * would be shown the wrong way round.
 */
export const copyName = (
  rows: Rows,
  { organization_id, created_at }: Pick<StoredRow<'backup_records'>, 'organization_id' | 'created_at'>,
): string => {
  const clinic = organization_id ? rows.read('organizations', organization_id) : undefined;
  // Swedish writes dates so that they sort.
  const time = new Date(created_at ?? Date.now()).toLocaleString('sv-SE', {
    timeZone: zoneOf(clinic?.timezone),
    dateStyle: 'short',
    timeStyle: 'short',
  });
  const name = [...(clinic?.name ?? '')].slice(0, MAX_CLINIC_LETTERS).join('');
  return `${time} ${name}`.replaceAll(FORBIDDEN, '-').trim().concat('.zip');
};

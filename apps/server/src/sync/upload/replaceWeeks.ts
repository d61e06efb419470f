import { describe, type TableName } from '@quorvelane/domain/tables';
import { RefusalCode, type UploadChange } from '@quorvelane/domain/upload';
import { userName } from '../../audit/relatedNames.ts';
import type { AnyRow } from '../../store/anyRow.ts';
import { clinicOf } from '../../store/clinicOf.ts';
import type { Rows } from '../../store/rows.ts';
import { describeHours } from './describeHours.ts';
import type { Draft } from './draft.ts';
import { isGranted } from './judgeRow.ts';
import { notGranted, Refusal } from './Refusal.ts';
import { readChange } from './readChange.ts';
import type { Uploader } from './uploader.ts';

/** The hours of one clinic or member, as a transaction brings them. */
type Week = {
  table: TableName;
  owner: Record<string, string>;
  /** What the sender's device had before. */
  known: AnyRow[];
  /** The last change of it. */
  change: UploadChange;
};

/** The weeks that a transaction replaces. An update of a single period replaces none. */
const findWeeks = (draft: Draft, uploader: Uploader, changes: readonly UploadChange[]): Week[] => {
  const weeks = new Map<string, Week>();
  for (const change of changes) {
    const { wholeFor } = describe(change.table_name as TableName);
    if (!wholeFor || change.operation === 'update') continue;
    const isDeletion = change.operation === 'delete';
    const { table, id, values } = readChange({ ...change, value: isDeletion ? change.previous : change.value });
    const { before, after } = draft.get(table, id) ?? {};
    // Older versions don't say whose hours they delete, and the row itself may be gone.
    const owner = (isDeletion ? before : after)?.[wholeFor] ?? values[wholeFor];
    if (!owner) continue;
    const row = { ...before, ...values, [wholeFor]: owner, id };
    // Judged here, since no row of this owner is left for `judgeRow`: else the answer would tell whether there are
    // hours.
    if (before?.[wholeFor] !== owner && after?.[wholeFor] !== owner) {
      const clinic = clinicOf(draft.readFirst, table, row);
      if (!isGranted(draft, uploader, clinic, { table, before: row })) throw notGranted(change);
    }
    const known = weeks.get(`${table}/${owner}`)?.known ?? [];
    weeks.set(`${table}/${owner}`, {
      table,
      owner: { [wholeFor]: String(owner) },
      known: isDeletion ? [...known, row] : known,
      change,
    });
  }
  return [...weeks.values()];
};

const hoursIn = (rows: readonly AnyRow[]): string =>
  rows
    .map(({ day_of_week, starts_at, ends_at }) => `${day_of_week} ${starts_at} ${ends_at}`)
    .sort()
    .join();

const describeReplaced = (rows: Rows, memberId: string | undefined, stored: readonly AnyRow[]): string => {
  const member = memberId && rows.read('user_organization_associations', memberId);
  const whose = member ? userName(rows, member.user_id) || 'عضو بلا اسم' : 'العيادة';
  const hours = describeHours(stored) || (member ? 'مثل جدول العيادة' : 'بلا أوقات عمل');
  return `حلّ تعديلك محلّ جدول عمل ${whose} الذي حُفظ في هذه الأثناء، وكان: ${hours}.`;
};

/**
 * Hours are saved as a whole week, but a device can delete only the rows that it knows. The others are deleted here, or
 * two saved weeks would be merged into a third. Returns what to tell a sender who did not know the replaced week.
 */
export const replaceWeeks = (
  rows: Rows,
  draft: Draft,
  uploader: Uploader,
  changes: readonly UploadChange[],
): Refusal[] =>
  findWeeks(draft, uploader, changes).flatMap(({ table, owner, known, change }) => {
    const stored = draft.findStored(table, owner) as AnyRow[];
    for (const { id } of stored) if (!draft.get(table, id)) draft.put(table, id, undefined, change);
    const isNoNews = [known, draft.find(table, owner) as AnyRow[]].some((week) => hoursIn(week) === hoursIn(stored));
    if (isNoNews) return [];
    const reason = describeReplaced(rows, owner.organization_association_id, stored);
    return [new Refusal(RefusalCode.Replaced, reason, change)];
  });

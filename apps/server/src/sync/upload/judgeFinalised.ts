import type { ColumnName } from '@quorvelane/domain/tables';
import { RefusalCode } from '@quorvelane/domain/upload';
import type { AnyRow } from '../../store/anyRow.ts';
import type { DraftedRow } from './draft.ts';
import { Refusal } from './Refusal.ts';

/** A second device may finalise the same answers: the first time counts, and nobody is told. */
const HARMLESS = new Set<string>(['finalized_at', 'updated_at'] satisfies ColumnName<'filled_forms'>[]);

/** A finalised form is only read, or deleted: a device that had not heard of it can't replace its answers. */
export const judgeFinalised = ({ table, before, change, unseen }: DraftedRow, after: AnyRow): AnyRow => {
  if (table !== 'filled_forms' || !before?.finalized_at) return after;
  const isChanged = (name: string) => unseen.has(name) || after[name] !== before[name];
  if (Object.keys(after).some((name) => !HARMLESS.has(name) && isChanged(name))) {
    throw new Refusal(RefusalCode.DoesNotFit, 'اعتُمد هذا النموذج في هذه الأثناء، فبقيت أجوبته كما اعتُمدت.', change);
  }
  return before;
};

import type { StoredValue } from '@quorvelane/domain/upload';
import type { AnyRow } from '../../store/anyRow.ts';

/** Columns that make sense only together: two devices may each have changed one of them. */
const PAIRS = [
  {
    columns: ['starts_at', 'ends_at'],
    fits: ({ starts_at, ends_at }: AnyRow) =>
      !starts_at || !ends_at || Date.parse(String(starts_at)) < Date.parse(String(ends_at)),
    reason: 'تغيّر وقت الموعد في هذه الأثناء.',
  },
  {
    columns: ['status', 'canceled_at'],
    fits: ({ status, canceled_at }: AnyRow) => (status === 'cancelled') === (canceled_at !== null),
    reason: 'تغيّرت حالة الموعد في هذه الأثناء.',
  },
] as const;

/** Whoever says one of these was there: the patient came after all, or was waited for. */
const HAPPENED = ['checked_in', 'completed', 'no_show'];

/** Whether it is said what happened at an appointment that was cancelled meanwhile. */
export const tellsOfCancelled = (stored: AnyRow, values: Record<string, StoredValue>): boolean =>
  stored.canceled_at !== null && HAPPENED.includes(String(values.status)) && !('canceled_at' in values);

export type Misfit = {
  reason: string;
  /** What no longer fits the stored row, and is put aside alone; absent when what was sent does not fit itself. */
  columns?: readonly string[];
};

export const findMisfits = (stored: AnyRow, values: Record<string, StoredValue>): Misfit[] =>
  PAIRS.flatMap(({ columns, fits, reason }) => {
    const sent = columns.filter((column) => column in values);
    if (sent.length === 0 || fits({ ...stored, ...values })) return [];
    return [{ reason, columns: sent.length === 1 ? sent : undefined }];
  });

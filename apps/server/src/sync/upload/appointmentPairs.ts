import { DAY_MS, HOUR_MS } from '@quorvelane/domain/durations';
import { LONGEST_APPOINTMENT_MS } from '@quorvelane/domain/longestAppointment';
import type { StoredValue } from '@quorvelane/domain/upload';
import type { AnyRow } from '../../store/anyRow.ts';

/** A moved appointment keeps its length in local time: in the night when clocks are set back, that is an hour more. */
const CLOCK_CHANGE_MS = HOUR_MS;

const TIME_CHANGED = 'تغيّر وقت الموعد في هذه الأثناء.';

/**
 * Columns that make sense only together, though two devices may each have changed one of them. The change that arrives
 * last is left out if it no longer fits the other column.
 */
const PAIRS = [
  {
    columns: ['starts_at', 'ends_at'],
    fits: ({ starts_at, ends_at }: AnyRow) => {
      if (!starts_at || !ends_at) return true;
      const length = Date.parse(String(ends_at)) - Date.parse(String(starts_at));
      return length > 0 && length <= LONGEST_APPOINTMENT_MS + CLOCK_CHANGE_MS;
    },
    reason: TIME_CHANGED,
  },
  {
    columns: ['status', 'canceled_at'],
    fits: ({ status, canceled_at }: AnyRow) => (status === 'cancelled') === (canceled_at !== null),
    reason: 'تغيّرت حالة الموعد في هذه الأثناء.',
  },
] as const;

/** Statuses that only somebody who was there can give: the patient came after all, or was waited for. */
const HAPPENED = ['checked_in', 'completed', 'no_show'];

/** Whether the change says what happened at an appointment that was cancelled meanwhile. */
export const tellsOfCancelled = (stored: AnyRow, values: Record<string, StoredValue>): boolean =>
  stored.canceled_at !== null && HAPPENED.includes(String(values.status)) && !('canceled_at' in values);

/** More than the clocks and time zones of devices differ. */
const SURELY_AHEAD_MS = DAY_MS;

/** Whether the status says what happened though the time is still to come: another device moved the appointment. */
const happensAhead = ({ status, starts_at }: AnyRow): boolean =>
  HAPPENED.includes(String(status)) && Date.parse(String(starts_at)) > Date.now() + SURELY_AHEAD_MS;

/** Whether an appointment is moved ahead by somebody who could not know that it took place, or was missed. */
export const movesWhatHappened = (stored: AnyRow, values: Record<string, StoredValue>): boolean =>
  'starts_at' in values && !('status' in values) && happensAhead({ ...stored, ...values });

export type Misfit = {
  reason: string;
  /**
   * Columns that no longer fit the stored row, and are left out alone; absent when the sent values don't fit together.
   */
  columns?: readonly string[];
};

export const findMisfits = (stored: AnyRow, values: Record<string, StoredValue>): Misfit[] => {
  if ('status' in values && !('starts_at' in values) && happensAhead({ ...stored, ...values })) {
    return [{ reason: TIME_CHANGED, columns: ['status', 'canceled_at'] }];
  }
  return PAIRS.flatMap(({ columns, fits, reason }) => {
    const sent = columns.filter((column) => column in values);
    if (sent.length === 0 || fits({ ...stored, ...values })) return [];
    return [{ reason, columns: sent.length === 1 ? sent : undefined }];
  });
};

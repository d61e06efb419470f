import { addHours, startOfDay, startOfMinute } from 'date-fns';
import { changesSince } from '#/components/forms/changesSince';
import { type ColumnValues, type Complete, storedColumns } from '#/library/data/storedColumns';
import type { BlockedItemMeta } from '#/records/appointments/block/calendarItem';
import { BLOCKED_TIME_COLUMNS, type BlockedTimeValues } from '#/records/schedules/blockedTimeWrites';
import { dateAtCurrentLocalTimeToPlainDate, plainDateFromStored, plainDateToDate } from '#/utils/plainDates';

/** The values of a blocked time in its form. */
export type BlockedTimeFormValues = ColumnValues<typeof BLOCKED_TIME_COLUMNS> & {
  /** Absent for a new one. */
  id?: string;
  /** For a day off, any moment of that day. */
  starts_at: string;
  ends_at: string;
  /** The membership id; null closes the whole clinic. */
  assigned_organization_member_id: string | null;
};

export type BlockedTimePrefill = { startsAt: string; endsAt: string };

export type BlockedTimeSubmission = {
  /** The id of the edited row; null for a new one. */
  id: string | null;
  /** For an existing row, only the changed columns. */
  values: Partial<BlockedTimeValues>;
};

export const END_BEFORE_START_ERROR = 'وقت الانتهاء يجب أن يكون بعد وقت البدء';

/** The times of a new blocked time on the shown day. Null for today and earlier days: it then begins now. */
export const blockedTimePrefillForView = (shown: Date, now = new Date()): BlockedTimePrefill | null => {
  const day = startOfDay(shown);
  if (day <= now) return null;
  const start = new Date(day);
  start.setHours(now.getHours());
  return { startsAt: start.toISOString(), endsAt: addHours(start, 1).toISOString() };
};

export const blockedTimeToFormValues = ({
  id,
  starts_at,
  ends_at,
  start_date,
  assigned_organization_member_id,
  reason,
}: BlockedItemMeta): Complete<BlockedTimeFormValues> => {
  const day = plainDateFromStored(start_date);
  return {
    id,
    starts_at: day ? plainDateToDate(day).toISOString() : (starts_at ?? ''),
    ends_at: ends_at ?? '',
    assigned_organization_member_id,
    reason: reason ?? '',
  };
};

export const newBlockedTime = (prefill: BlockedTimePrefill | null, memberId: string | null): BlockedTimeFormValues => {
  const startsAt = prefill?.startsAt ?? startOfMinute(new Date()).toISOString();
  return {
    starts_at: startsAt,
    ends_at: prefill?.endsAt ?? addHours(startsAt, 1).toISOString(),
    assigned_organization_member_id: memberId,
    reason: '',
  };
};

/** The columns of a whole day. Its dates identify it; its moments follow local time. */
const dayOff = (date: string) => {
  const day = dateAtCurrentLocalTimeToPlainDate(date);
  if (!day) return {};
  const next = day.add({ days: 1 });
  return {
    starts_at: plainDateToDate(day).toISOString(),
    ends_at: new Date(plainDateToDate(next).getTime() - 1).toISOString(),
    start_date: day.toString(),
    end_date: next.toString(),
  };
};

const toStored = (values: BlockedTimeFormValues, isAllDay: boolean): Partial<BlockedTimeValues> => ({
  ...(isAllDay
    ? dayOff(values.starts_at)
    : { starts_at: values.starts_at, ends_at: values.ends_at, start_date: null, end_date: null }),
  ...storedColumns(BLOCKED_TIME_COLUMNS, values),
  member_id: values.assigned_organization_member_id || null,
});

/** What to store of a form. Of an edited row only the changes since `opened`, so that a colleague's changes stay. */
export const toSubmission = (
  values: BlockedTimeFormValues,
  opened: BlockedTimeFormValues,
  isAllDay: boolean,
): BlockedTimeSubmission => {
  const stored = toStored(values, isAllDay);
  if (!opened.id) return { id: null, values: stored };
  return {
    id: opened.id,
    values: changesSince(toStored(opened, isAllDay), stored, [['starts_at', 'ends_at', 'start_date', 'end_date']]),
  };
};

export const validateBlockedTime = ({ starts_at, ends_at }: Partial<BlockedTimeFormValues>) =>
  starts_at && ends_at && Date.parse(ends_at) <= Date.parse(starts_at) ? { ends_at: END_BEFORE_START_ERROR } : {};

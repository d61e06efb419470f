import type { DayTime, DayTimeRange } from '../../../components/calendar/dayTime';
import {
  formatClockTimeCached,
  formatTimeOfDayRangeCached,
  minuteOfClock,
} from '../../../library/locale/timeOfDayTexts';
import { getFullName } from '../../../utils/getFullName';
import {
  BLOCKED_BLOCK_LABEL,
  type BlockedItemMeta,
  type CalendarItemMeta,
  EXTERNAL_EVENT_LABEL,
  HIDDEN_PATIENT_LABEL,
  ORG_WIDE_CLOSURE_LABEL,
} from './calendarItem';

/** What an item is called, and what is said of it besides. */
export type BlockTexts = { name: string; detail?: string };

const blockedTexts = ({ assigned_organization_member_id, assignee_name, reason }: BlockedItemMeta): BlockTexts =>
  assigned_organization_member_id
    ? { name: BLOCKED_BLOCK_LABEL, detail: [assignee_name, reason].filter(Boolean).join(': ') || undefined }
    : { name: ORG_WIDE_CLOSURE_LABEL, detail: reason || undefined };

export const blockTextsOf = (meta: CalendarItemMeta): BlockTexts => {
  switch (meta.type) {
    case 'task':
      return { name: meta.description || 'مهمة' };
    case 'member-blocked':
      return blockedTexts(meta);
    case 'calendar-event-local':
    case 'calendar-event-remote':
      return { name: meta.title || EXTERNAL_EVENT_LABEL };
    case 'calendar-event-hybrid':
      return { name: meta.remote.title || meta.local.title || EXTERNAL_EVENT_LABEL };
    default: {
      const service = meta.treatment_type?.name || undefined;
      // Where all are one patient's, an appointment is called by its service.
      return meta.patient_profile
        ? { name: getFullName(meta.patient_profile) || HIDDEN_PATIENT_LABEL, detail: service }
        : { name: service ?? 'موعد' };
    }
  }
};

/** One line has no room for both: whose leave it is says more than that it is one. */
export const shortTextOf = (meta: CalendarItemMeta) => {
  const { name, detail } = blockTextsOf(meta);
  return meta.type === 'member-blocked' && meta.assigned_organization_member_id ? (detail ?? name) : name;
};

/** Any day without a change of the clocks: only the time of day is written. */
const clockOf = ({ day, hours, minutes }: DayTime) => new Date(2000, 0, 1 + day, hours, minutes);

/** It stands where there is little room. */
export const startTextOf = ({ start }: DayTimeRange, formatter: Intl.DateTimeFormat) =>
  formatClockTimeCached(formatter, minuteOfClock(clockOf(start)));

export const rangeTextOf = ({ start, end }: DayTimeRange, formatter: Intl.DateTimeFormat) =>
  formatTimeOfDayRangeCached(formatter, clockOf(start), clockOf(end));

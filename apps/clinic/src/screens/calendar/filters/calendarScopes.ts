import type { TaskScope } from '#/records/tasks/filters/taskScope';
import type { AppointmentFilters } from './calendarFilters';

export type { TaskScope };

/** Which times without appointments are shown. */
export type BlockedPeriodsScope = {
  hidden: boolean;
  /** Null for everybody's. */
  memberIds: readonly string[] | null;
  /** Those of the whole clinic. */
  includeOrgWide: boolean;
};

/** Which external calendars are shown; null for all. */
export type CalendarScope = {
  viewerUserId: string | null;
  /** Ids of the viewer's own calendars. */
  own: readonly string[] | null;
  /** Colleagues, as users. */
  members: readonly string[] | null;
};

export type CalendarScopes = {
  taskScope: TaskScope;
  blockedScope: BlockedPeriodsScope;
  calendarScope: CalendarScope;
};

/** All that decides which items the calendar reads. Plain values, so that equal filters give the same cached query. */
export type CalendarItemsFilter = CalendarScopes & { organizationId: string; filters: AppointmentFilters };

/** External calendars as the switches show them; the address keeps what is chosen of it. */
export type CalendarVisibility = {
  showLocalDeviceCalendar: boolean;
  hiddenRemoteCalendarUserIds: readonly string[];
  hiddenOwnExternalCalendarIds: readonly string[];
};

export const defaultCalendarVisibility: CalendarVisibility = {
  showLocalDeviceCalendar: false,
  hiddenRemoteCalendarUserIds: [],
  hiddenOwnExternalCalendarIds: [],
};

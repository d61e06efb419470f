import type { TaskScope } from '#/records/tasks/filters/taskScope';
import type { AppointmentFilters } from './calendarFilters';

export type { TaskScope };

/** Which blocked times are shown. */
export type BlockedPeriodsScope = {
  hidden: boolean;
  /** The members whose times are shown; null for all. */
  memberIds: readonly string[] | null;
  /** Whether times are shown in which the whole clinic is closed. */
  includeOrgWide: boolean;
};

/** Which external calendars are shown; null stands for all. */
export type CalendarScope = {
  viewerUserId: string | null;
  /** Ids of the viewer's own calendars. */
  own: readonly string[] | null;
  /** User ids of colleagues. */
  members: readonly string[] | null;
};

export type CalendarScopes = {
  taskScope: TaskScope;
  blockedScope: BlockedPeriodsScope;
  calendarScope: CalendarScope;
};

/** Everything that decides which items the calendar reads, as plain values: equal filters share one cached query. */
export type CalendarItemsFilter = CalendarScopes & { organizationId: string; filters: AppointmentFilters };

/** The hidden external calendars, as checkboxes need them. The address has the shown ones instead. */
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

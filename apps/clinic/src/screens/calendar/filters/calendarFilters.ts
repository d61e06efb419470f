import { COLLEAGUE_ROLES } from '@quorvelane/domain/permissions/roles';
import { listOrNull } from '#/library/lists/selections';
import { createUrlKeys } from '#/library/lists/urlState/createUrlKeys';
import {
  createEnumArrayParser,
  createEnumParser,
  createListParser,
  parseAsBoolean,
  parseAsNullableUUIDArray,
  parseAsString,
  parseAsUUID,
} from '#/library/lists/urlState/parsers';
import { type UrlValues, withDefault } from '#/library/lists/urlState/UrlParser';
import { APPOINTMENT_STATUSES, LIFECYCLE_STATUS_ORDER } from '#/records/appointments/appointmentStatus';
import type { TaskAssigneeFilter } from '#/records/tasks/filters/taskAssignees';

export const TASK_VISIBILITY_VALUES = ['all', 'none'] as const;
export const APPOINTMENT_VISIBILITY_VALUES = ['all', 'none'] as const;

const shownByDefault = withDefault<boolean>({ parse: (text) => text !== 'false', serialize: String }, true);
const keys = withDefault<string[]>(createListParser(parseAsString), []);

const statusList = createEnumArrayParser(APPOINTMENT_STATUSES);
/** An empty list counts as no filter: the calendar would be empty, and nobody would know why. */
const parseAsStatuses: typeof statusList = { ...statusList, parse: (text) => listOrNull(statusList.parse(text)) };

export const appointmentFiltersParsers = {
  patientProfileIds: createListParser(parseAsUUID),
  /** Null among them stands for appointments without a treatment. */
  treatmentTypeIds: parseAsNullableUUIDArray,
  /** Ids of memberships. Null among them stands for appointments without a doctor. */
  assignedOrganizationMemberIds: parseAsNullableUUIDArray,
  assignedChairIds: parseAsNullableUUIDArray,
  /** Applies only while all statuses are chosen. */
  includeCanceled: shownByDefault,
  statuses: withDefault(parseAsStatuses, [...APPOINTMENT_STATUSES]),
  showCompletedTasks: shownByDefault,
  showIncompleteTasks: shownByDefault,
  tasks: withDefault(createEnumParser(TASK_VISIBILITY_VALUES), 'all'),
  appointments: withDefault(createEnumParser(APPOINTMENT_VISIBILITY_VALUES), 'all'),
  /** The viewer's external calendars that are shown: all if empty, see `calendarSelections.ts`. */
  ownCalendars: keys,
  /** The colleagues, as user ids, whose external calendars are shown: all if empty. */
  memberCalendars: keys,
  /** Whose blocked times are shown, see `blockedPeriods.ts`. */
  blockedPeriods: keys,
  taskMine: parseAsBoolean,
  taskUnassigned: parseAsBoolean,
  taskRoles: createEnumArrayParser(COLLEAGUE_ROLES),
  taskMembers: parseAsNullableUUIDArray,
};

type Parsers = typeof appointmentFiltersParsers;
type Field = keyof Parsers;

/** The filters of the calendar. */
export type AppointmentFilters = UrlValues<Parsers>;

/** The names of filters in the address. Filters that are missing here keep their own names there. */
export const appointmentFiltersUrlKeys = {
  patientProfileIds: 'patient',
  treatmentTypeIds: 'treatmentType',
  assignedOrganizationMemberIds: 'doctor',
  assignedChairIds: 'chair',
  includeCanceled: 'canceled',
  tasks: 'tasks',
  appointments: 'appointments',
  ownCalendars: 'ownCalendar',
  memberCalendars: 'memberCalendar',
  blockedPeriods: 'blocked',
  taskMine: 'taskMine',
  taskUnassigned: 'taskUnassigned',
  taskRoles: 'taskRole',
  taskMembers: 'taskMember',
} as const satisfies Partial<Record<Field, string>>;

export const defaultFormValues: AppointmentFilters = {
  patientProfileIds: null,
  treatmentTypeIds: null,
  assignedOrganizationMemberIds: null,
  assignedChairIds: null,
  includeCanceled: true,
  statuses: [...APPOINTMENT_STATUSES],
  showCompletedTasks: true,
  showIncompleteTasks: true,
  tasks: 'all',
  appointments: 'all',
  ownCalendars: [],
  memberCalendars: [],
  blockedPeriods: [],
  taskMine: false,
  taskUnassigned: false,
  taskRoles: null,
  taskMembers: null,
};

/** Whether times at which doctors are busy may be hidden. The choice of doctors shows all visits of the chosen ones. */
export const hidesBusyTimes = ({ statuses, appointments, blockedPeriods, ...filters }: AppointmentFilters) =>
  appointments === 'none' ||
  blockedPeriods.length > 0 ||
  [filters.patientProfileIds, filters.treatmentTypeIds, filters.assignedChairIds].some((ids) => ids?.length) ||
  LIFECYCLE_STATUS_ORDER.some((status) => !statuses.includes(status));

/** The values that clear all filters. The choice of external calendars is a lasting setting, and stays. */
const { ownCalendars: _own, memberCalendars: _members, ...cleared } = defaultFormValues;
export const clearedFilters = cleared;

const { toUrl, fromUrl } = createUrlKeys(appointmentFiltersUrlKeys);

/** Converts filters to their names in the address, under which they are also remembered. */
export const byUrlKey = toUrl;
export const appointmentFiltersParsersByUrlKey = toUrl(appointmentFiltersParsers);
export const filtersFromUrl = fromUrl<AppointmentFilters>;

export const taskAssigneeFiltersOf = (filters: AppointmentFilters): TaskAssigneeFilter => ({
  mine: filters.taskMine,
  unassigned: filters.taskUnassigned,
  roles: filters.taskRoles,
  members: filters.taskMembers,
});

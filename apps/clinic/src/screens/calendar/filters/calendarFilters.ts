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
import { APPOINTMENT_STATUSES } from '#/records/appointments/appointmentStatus';
import type { TaskAssigneeFilter } from '#/records/tasks/filters/taskAssignees';

export const TASK_VISIBILITY_VALUES = ['all', 'none'] as const;
export const APPOINTMENT_VISIBILITY_VALUES = ['all', 'none'] as const;

const shownUnlessSaid = withDefault<boolean>({ parse: (text) => text !== 'false', serialize: String }, true);
const keys = withDefault<string[]>(createListParser(parseAsString), []);

const statusList = createEnumArrayParser(APPOINTMENT_STATUSES);
/** None is no choice: the calendar would be empty, and nobody would know why. */
const parseAsStatuses: typeof statusList = { ...statusList, parse: (text) => listOrNull(statusList.parse(text)) };

export const appointmentFiltersParsers = {
  patientProfileIds: createListParser(parseAsUUID),
  /** Null among them: appointments without a treatment. */
  treatmentTypeIds: parseAsNullableUUIDArray,
  /** Memberships; null among them: nobody is assigned. */
  assignedOrganizationMemberIds: parseAsNullableUUIDArray,
  assignedChairIds: parseAsNullableUUIDArray,
  /** Counts only while all statuses are shown. */
  includeCanceled: shownUnlessSaid,
  statuses: withDefault(parseAsStatuses, [...APPOINTMENT_STATUSES]),
  showCompletedTasks: shownUnlessSaid,
  showIncompleteTasks: shownUnlessSaid,
  tasks: withDefault(createEnumParser(TASK_VISIBILITY_VALUES), 'all'),
  appointments: withDefault(createEnumParser(APPOINTMENT_VISIBILITY_VALUES), 'all'),
  /** External calendars that are shown: all if empty, see `calendarSelections.ts`. */
  ownCalendars: keys,
  /** The same by the users whose they are. */
  memberCalendars: keys,
  /** Whose times without appointments are shown, see `blockedPeriods.ts`. */
  blockedPeriods: keys,
  taskMine: parseAsBoolean,
  taskUnassigned: parseAsBoolean,
  taskRoles: createEnumArrayParser(COLLEAGUE_ROLES),
  taskMembers: parseAsNullableUUIDArray,
};

type Parsers = typeof appointmentFiltersParsers;
type Field = keyof Parsers;

/** What the calendar shows. */
export type AppointmentFilters = UrlValues<Parsers>;

/** What the fields are called in the address; the others are called there as they are here. */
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

/** Clears all filters; which external calendars are shown is no question of the moment, and stays. */
const { ownCalendars: _own, memberCalendars: _members, ...cleared } = defaultFormValues;
export const clearedFilters = cleared;

const { toUrl, fromUrl } = createUrlKeys(appointmentFiltersUrlKeys);

/** The same values under their keys in the address, where the filters are read, written and remembered by them. */
export const byUrlKey = toUrl;
export const appointmentFiltersParsersByUrlKey = toUrl(appointmentFiltersParsers);
export const filtersFromUrl = fromUrl<AppointmentFilters>;

export const taskAssigneeFiltersOf = (filters: AppointmentFilters): TaskAssigneeFilter => ({
  mine: filters.taskMine,
  unassigned: filters.taskUnassigned,
  roles: filters.taskRoles,
  members: filters.taskMembers,
});

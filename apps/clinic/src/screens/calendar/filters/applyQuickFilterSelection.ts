/*
 * Translates a press on a filter pill into a patch of the calendar's filters or a new visibility
 * of external calendars. `applyQuickFilterSelection` compares the chosen values before and after,
 * splits the changed one into axis and key, and passes it to the helper of that axis. The helpers
 * for filters return just the fields they change and take `ALL_KEY` as lifting the restriction.
 * Nothing is stored here; the caller has to apply the result.
 */
import { diffSelection, listOrNull, RESET_VALUE, valuesAfter } from '#/library/lists/selections';
import { APPOINTMENT_STATUSES } from '#/records/appointments/appointmentStatus';
import {
  parseAssigneeSelectionKeys,
  ROLE_KEY_PREFIX,
  resolveAssigneeExclusivity,
} from '#/records/tasks/filters/assigneeSelection';
import { toggleBlockedPeriodsKey } from './blockedPeriods';
import { type AppointmentFilters, clearedFilters, taskAssigneeFiltersOf } from './calendarFilters';
import type { CalendarVisibility } from './calendarScopes';
import {
  ALL_KEY,
  AXIS,
  HIDE_ALL_KEY,
  type MemberCalendars,
  NO_APPOINTMENTS_KEY,
  NULL_KEY,
  SHOW_ALL_KEY,
  splitValue,
} from './quickFilterValues';

type Patch = Partial<AppointmentFilters>;

/**
 * Pill values are strings, so `NULL_KEY` stands in for the null that means "without a doctor" or
 * "without a chair" in the filters.
 */
const idOf = (key: string) => (key === NULL_KEY ? null : key);
/** The chosen ids; null for all. */
const idsOf = (keys: readonly string[]) =>
  listOrNull(keys.filter((key) => key !== ALL_KEY && key !== NO_APPOINTMENTS_KEY).map(idOf));

const doctorPatch = ({ appointments }: AppointmentFilters, key: string, isAdded: boolean, keys: string[]): Patch => {
  if (key === NO_APPOINTMENTS_KEY) return { appointments: isAdded ? 'none' : 'all' };
  // While appointments are hidden, no doctor shows as chosen, so the pressed one becomes the only one.
  if (appointments === 'none') return { appointments: 'all', assignedOrganizationMemberIds: idsOf([key]) };
  // `ALL_KEY` gives null whether it was switched on or off, so switching it off cannot leave an
  // empty choice.
  return { assignedOrganizationMemberIds: key === ALL_KEY ? null : idsOf(keys) };
};

/**
 * Going through `APPOINTMENT_STATUSES` rather than the keys gives a stable order and drops keys
 * that are no status. When nothing is left, all statuses are returned, because an empty list would
 * leave the calendar empty.
 */
const statusPatch = (key: string, keys: readonly string[]): Patch => {
  const chosen = key === ALL_KEY ? [] : APPOINTMENT_STATUSES.filter((status) => keys.includes(status));
  return { statuses: listOrNull(chosen) ?? [...APPOINTMENT_STATUSES] };
};

/**
 * Both flags follow from one choice, so they are never both off. Adding `completed` gives true for
 * completed and false for incomplete tasks; removing it makes `only` null and both true.
 */
const completionPatch = (key: string, isAdded: boolean): Patch => {
  if (key === 'none') return { tasks: isAdded ? 'none' : 'all' };
  const only = isAdded && key !== ALL_KEY ? key : null;
  return { tasks: 'all', showCompletedTasks: only !== 'incomplete', showIncompleteTasks: only !== 'completed' };
};

/**
 * All four fields are written from the resolved result, so nothing of the earlier choice lingers
 * in one of them.
 */
const assigneePatch = (filters: AppointmentFilters, key: string, keys: readonly string[]): Patch => {
  const next = parseAssigneeSelectionKeys(key === ALL_KEY ? [] : keys);
  const { mine, unassigned, roles, members } = resolveAssigneeExclusivity({
    prev: taskAssigneeFiltersOf(filters),
    next,
  });
  return { taskMine: mine, taskUnassigned: unassigned, taskRoles: roles, taskMembers: members };
};

const without = (ids: readonly string[], gone: readonly string[]) => ids.filter((id) => !gone.includes(id));

/** The users whose calendars are hidden after a pill was pressed; null if that changes nothing. */
const hiddenAfter = (
  hidden: readonly string[],
  { userIds, byRole }: MemberCalendars,
  key: string,
  isAdded: boolean,
): string[] | null => {
  // Hidden users who have no pill here. They stay hidden when all calendars are shown or hidden,
  // as the press was not about them.
  const others = without(hidden, userIds);
  // Switching off "show all" does not say whom to hide, so it changes nothing, whereas switching
  // off "hide all" shows everyone in `userIds`.
  if (key === SHOW_ALL_KEY) return isAdded ? others : null;
  if (key === HIDE_ALL_KEY) return isAdded ? [...others, ...userIds] : others;
  const isRole = key.startsWith(ROLE_KEY_PREFIX);
  const ids = isRole ? (byRole.get(key.slice(ROLE_KEY_PREFIX.length)) ?? []) : [key];
  // Without this, a role without calendars would hide every calendar if it was the first one
  // chosen.
  if (ids.length === 0) return null;
  // The set avoids duplicates when some of these users are hidden already, for example through
  // another role.
  if (!isAdded) return [...new Set([...hidden, ...ids])];
  // Choosing a role while all calendars are shown means: only these.
  const isFirst = isRole && userIds.every((id) => !hidden.includes(id));
  // With a, b and c shown, choosing a role of a and b hides c. With b and c hidden, the same press
  // only takes b off the list, and c stays hidden.
  return isFirst ? [...others, ...without(userIds, ids)] : without(hidden, ids);
};

type Change = {
  filters: AppointmentFilters;
  visibility: CalendarVisibility;
  /**
   * Should be one press apart from `next`, because only a single difference is acted upon.
   */
  previous: readonly string[];
  next: readonly string[];
  memberCalendars: MemberCalendars;
};

/** The change that a press on a pill makes to the filters or the shown external calendars; null if it makes none. */
export const applyQuickFilterSelection = ({
  filters,
  visibility,
  previous,
  next,
  memberCalendars,
}: Change): { filters: Patch } | { visibility: CalendarVisibility } | null => {
  const { added, removed } = diffSelection(previous, next);
  const isAdded = added.length > 0;
  // If a press replaces one value with another, both lists are filled, and the added value is the
  // one that counts.
  const changed = added[0] ?? removed[0];
  if (changed === undefined) return null;
  if (changed === RESET_VALUE) return isAdded ? { filters: clearedFilters } : null;

  const { axis, key } = splitValue(changed);
  const keys = valuesAfter(`${axis}.`, next);
  switch (axis) {
    case AXIS.doctor:
      return { filters: doctorPatch(filters, key, isAdded, keys) };
    case AXIS.chair:
      return { filters: { assignedChairIds: key === ALL_KEY ? null : idsOf(keys) } };
    case AXIS.status:
      return { filters: statusPatch(key, keys) };
    case AXIS.taskCompletion:
      return { filters: completionPatch(key, isAdded) };
    case AXIS.taskScope:
      return { filters: assigneePatch(filters, key, keys) };
    case AXIS.blocked:
      return {
        filters: {
          blockedPeriods: key === ALL_KEY ? [] : toggleBlockedPeriodsKey(filters.blockedPeriods, key, isAdded),
        },
      };
    case AXIS.memberCalendar: {
      const hidden = hiddenAfter(visibility.hiddenRemoteCalendarUserIds, memberCalendars, key, isAdded);
      // An empty list is truthy, so "no one is hidden" still gets through; only null means no
      // change.
      return hidden && { visibility: { ...visibility, hiddenRemoteCalendarUserIds: hidden } };
    }
    default:
      return null;
  }
};

/*
 * Builds the groups of pills that make up the calendar's quick filters. Each item's value is an
 * axis, a dot and a key, joined by pillValue, and has to equal the string that selectedValuesOf
 * lists when the pill is chosen. The doctor, chair, status, task and blocked groups begin with an
 * "all" item that stands for no filter on their axis. The group of colleagues' calendars works the
 * other way round: its chosen pills are the calendars that are shown.
 */
import type { ColleagueRole } from '@quorvelane/domain/permissions/roles';
import Ban from 'lucide-react-native/icons/ban';
import CalendarDays from 'lucide-react-native/icons/calendar-days';
import CalendarOff from 'lucide-react-native/icons/calendar-off';
import Stethoscope from 'lucide-react-native/icons/stethoscope';
import { ColoredOptionIcon } from '#/components/pills/ColoredOptionIcon';
import type { QuickActionPillGroup, QuickActionPillGroupItem } from '#/components/pills/QuickActionPills.types';
import { APPOINTMENT_STATUSES } from '#/records/appointments/appointmentStatus';
import { APPOINTMENT_STATUS_LOOKS } from '#/records/appointments/appointmentStatusLooks';
import { DentalChair } from '#/records/schedules/chairs/DentalChair';
import { type AssigneePillSources, buildAssigneePillItems } from '#/records/tasks/filters/assigneePills';
import { ROLE_KEY_PREFIX } from '#/records/tasks/filters/assigneeSelection';
import { TASK_ROLE_LABELS } from '#/records/tasks/filters/taskAssignees';
import { doctorPillOption } from '#/records/team/doctorPillOption';
import type { Doctor } from '#/records/team/useDoctors';
import { getFullName } from '#/utils/getFullName';
import { BLOCKED_NONE_KEY, BLOCKED_ORG_WIDE_KEY, blockedMemberKey, blockedRoleKey } from './blockedPeriods';
import { ALL_KEY, AXIS, HIDE_ALL_KEY, NO_APPOINTMENTS_KEY, pillValue, SHOW_ALL_KEY } from './quickFilterValues';

/** Up to this many doctors have pills of their own; more would leave no room for the other filters. */
const MAX_DOCTOR_PILLS = 3;

/**
 * The value, such as `chair.all`, is the one that selectedValuesOf gives for an axis whose list is
 * null or empty, so this item is chosen whenever nothing on the axis is.
 */
const all = (axis: Parameters<typeof pillValue>[0], label = 'الكل'): QuickActionPillGroupItem => ({
  value: pillValue(axis, ALL_KEY),
  label,
  isDefault: true,
  isFollowedByDivider: true,
});

/**
 * Sets the flag on every item, so a divider that an item already had is lost unless it is the
 * last. An empty list stays empty and adds no divider.
 */
const endWithDivider = (items: readonly QuickActionPillGroupItem[]) =>
  items.map((item, index) => ({ ...item, isFollowedByDivider: index === items.length - 1 }));

/**
 * The empty key isn't null, so pillValue returns the bare prefix `doctor.` here and not
 * `doctor.__null__`.
 */
const doctorPill = ({ id, userId, name }: Doctor) =>
  doctorPillOption({ key: id, userId, textValue: name }, pillValue(AXIS.doctor, ''));

/** No pills for a single doctor, who needs no choice. */
export const doctorPills = (doctors: readonly Doctor[], hasRoom: boolean, isAnyChosen: boolean) => {
  if (doctors.length < 2) return [];
  // Two or three doctors get separate pills if there is room. With four, or without room, they go
  // into the group, and only there can "all" and "without a doctor" be picked.
  if (hasRoom && doctors.length <= MAX_DOCTOR_PILLS) return doctors.map(doctorPill);
  const group: QuickActionPillGroup = {
    kind: 'group',
    label: 'الأطباء',
    triggerLabel: isAnyChosen ? undefined : 'كل الأطباء',
    icon: Stethoscope,
    items: [
      all(AXIS.doctor, 'كل الأطباء'),
      ...endWithDivider(doctors.map(doctorPill)),
      { value: pillValue(AXIS.doctor, null), label: 'بدون طبيب' },
    ],
  };
  return [group];
};

/**
 * Both name and colour can be null. An empty name gets the placeholder label too, because `||` is
 * used below.
 */
type Chair = { id: string; name: string | null; hex_color: string | null };

/**
 * The last item's null key becomes `chair.__null__`, which keeps appointments without a chair
 * apart from `chair.all`, where chairs don't matter.
 */
export const chairPills = (chairs: readonly Chair[]): QuickActionPillGroup => ({
  kind: 'group',
  label: 'الكراسي',
  icon: DentalChair,
  items: [
    all(AXIS.chair),
    ...endWithDivider(
      chairs.map(({ id, name, hex_color }) => ({
        value: pillValue(AXIS.chair, id),
        label: name || '(بدون اسم)',
        leading: <ColoredOptionIcon as={DentalChair} hexColor={hex_color} />,
      })),
    ),
    { value: pillValue(AXIS.chair, null), label: 'بدون كرسي' },
  ],
});

/**
 * A constant, since the statuses don't depend on the clinic's data. The filter lists all statuses
 * when none is singled out, and selectedValuesOf turns that full list into `status.all`.
 */
export const STATUS_PILLS: QuickActionPillGroup = {
  kind: 'group',
  label: 'الحالة',
  items: [
    all(AXIS.status),
    ...APPOINTMENT_STATUSES.map((status) => ({
      value: pillValue(AXIS.status, status),
      label: APPOINTMENT_STATUS_LOOKS[status].label,
      icon: APPOINTMENT_STATUS_LOOKS[status].icon,
    })),
  ],
};

/**
 * Mixes three axes in one group. The item that hides appointments belongs to the doctors' axis, as
 * `doctor.none`, because it replaces any choice of doctors. The assignee items arrive with bare
 * keys and get their axis here: `mine` becomes `tscope.mine`.
 */
export const taskPills = (sources: AssigneePillSources): QuickActionPillGroup => ({
  kind: 'group',
  label: 'المهام',
  items: [
    all(AXIS.taskCompletion),
    { value: pillValue(AXIS.taskCompletion, 'incomplete'), label: 'غير المكتملة' },
    { value: pillValue(AXIS.taskCompletion, 'completed'), label: 'المكتملة' },
    { value: pillValue(AXIS.taskCompletion, 'none'), label: 'إخفاء المهام' },
    { value: pillValue(AXIS.doctor, NO_APPOINTMENTS_KEY), label: 'إخفاء المواعيد', isFollowedByDivider: true },
    ...buildAssigneePillItems(sources).map((item) => ({
      ...item,
      value: pillValue(AXIS.taskScope, String(item.value)),
    })),
  ],
});

/**
 * Keys of roles and members contain a dot of their own, as in `blocked.role.doctor` and
 * `blocked.member.m`. That works because splitValue cuts only at the first dot.
 */
export const blockedPills = ({ members, roleBundles }: AssigneePillSources): QuickActionPillGroup => ({
  kind: 'group',
  label: 'فترات بلا مواعيد',
  icon: CalendarOff,
  items: [
    all(AXIS.blocked),
    { value: pillValue(AXIS.blocked, BLOCKED_NONE_KEY), label: 'إخفاء الكل', icon: Ban },
    ...endWithDivider([
      { value: pillValue(AXIS.blocked, BLOCKED_ORG_WIDE_KEY), label: 'إغلاق العيادة' },
      ...roleBundles.map((role) => ({
        value: pillValue(AXIS.blocked, blockedRoleKey(role)),
        label: TASK_ROLE_LABELS[role],
      })),
    ]),
    ...members.map((member) =>
      doctorPillOption(
        { key: blockedMemberKey(member.id), userId: member.user_id, textValue: getFullName(member) },
        pillValue(AXIS.blocked, ''),
      ),
    ),
  ],
});

type Colleague = { user_id: string | null; first_name: string | null; last_name: string | null };

/**
 * All pills are chosen while nothing is hidden, so the choice itself can't tell whether the group
 * filters. The caller therefore passes isAnyHidden, which becomes isActive.
 */
export const colleaguePills = (
  colleagues: readonly Colleague[],
  roles: readonly ColleagueRole[],
  isAnyHidden: boolean,
): QuickActionPillGroup => ({
  kind: 'group',
  label: 'تقاويم الزملاء',
  icon: CalendarDays,
  isActive: isAnyHidden,
  items: [
    { value: pillValue(AXIS.memberCalendar, SHOW_ALL_KEY), label: 'إظهار الكل' },
    { value: pillValue(AXIS.memberCalendar, HIDE_ALL_KEY), label: 'إخفاء الكل', isFollowedByDivider: true },
    ...endWithDivider(
      roles.map((role) => ({
        value: pillValue(AXIS.memberCalendar, ROLE_KEY_PREFIX + role),
        label: TASK_ROLE_LABELS[role],
      })),
    ),
    ...colleagues.map((colleague) =>
      doctorPillOption(
        { key: colleague.user_id ?? '', userId: colleague.user_id, textValue: getFullName(colleague) },
        pillValue(AXIS.memberCalendar, ''),
      ),
    ),
    // By default all are chosen, which filters nothing.
  ].map((item) => ({ ...item, isDefault: true })),
});

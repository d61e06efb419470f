/*
 * Shows the calendar's filters as one row of pills, in sections for doctors, appointments, other
 * entries and external calendars. Two kinds of state meet here: the appointment filters and the
 * visibility of external calendars, both owned by the caller. They are flattened into one list of
 * selected values for the pills, and applyQuickFilterSelection turns a changed list back into a
 * patch for one of the two.
 */
import { memo, useMemo } from 'react';
import { PillsAfterPaint } from '#/components/pills/PillsAfterPaint';
import { QuickActionPills } from '#/components/pills/QuickActionPills';
import { useIsMobile } from '#/components/viewport';
import { skipToken, useLiveQuery } from '#/library/data/liveQueries';
import { useCan } from '#/library/permissions/useCan';
import { useOrganization } from '#/library/user/organizationContext';
import { createBuildChairsListQuery } from '#/records/schedules/chairs/createBuildChairsListQuery';
import { useIsMultiChairOrg } from '#/records/schedules/chairs/useIsMultiChairOrg';
import { useAssigneePillSources } from '#/records/tasks/filters/useAssigneePillSources';
import { useDoctors } from '#/records/team/useDoctors';
import { ExternalCalendarsPill } from '../externalCalendars/ExternalCalendarsPill';
import { applyQuickFilterSelection } from './applyQuickFilterSelection';
import { type AppointmentFilters, clearedFilters } from './calendarFilters';
import type { CalendarVisibility } from './calendarScopes';
import { joinPillSections } from './joinPillSections';
import { blockedPills, chairPills, colleaguePills, doctorPills, STATUS_PILLS, taskPills } from './pillGroups';
import { ALL_KEY, AXIS, type MemberCalendars, pillValue, selectedValuesOf } from './quickFilterValues';
import { useColleagueCalendars } from './useColleagueCalendars';

type Props = {
  filters: AppointmentFilters;
  setFilters: (patch: Partial<AppointmentFilters>) => void;
  calendarVisibility: CalendarVisibility;
  onCalendarVisibilityChange: (visibility: CalendarVisibility) => void;
};

const LOOK = { mode: 'scroll', size: 'xs', className: 'px-edge' } as const;
/**
 * Used for the outer row, which is rendered without loading the colleagues' calendars; AllPills
 * passes the real ones.
 */
const NO_CALENDARS: MemberCalendars = { userIds: [], byRole: new Map() };

/** The row of pills above the calendar that filter it. */
export const AppointmentQuickFilters = memo((props: Props) => (
  <PillsAfterPaint
    {...LOOK}
    selectedValues={selectedValuesOf(props.filters, props.calendarVisibility, NO_CALENDARS)}
    onSelectionChange={() => props.setFilters(clearedFilters)}
  >
    <AllPills {...props} />
  </PillsAfterPaint>
));

/**
 * With a single chair there is nothing to choose, so skipToken keeps the query from running. The
 * list is empty then, and also while the chairs load. The builder is memoized so that it stays the
 * same function until the organization changes.
 */
const useChairs = () => {
  const { organizationId } = useOrganization();
  const hasSeveral = useIsMultiChairOrg();
  const build = useMemo(() => createBuildChairsListQuery(organizationId), [organizationId]);
  return useLiveQuery(hasSeveral ? build : skipToken, 'calendar:chairs').data ?? [];
};

function AllPills({ filters, setFilters, calendarVisibility: visibility, onCalendarVisibilityChange }: Props) {
  const isMobile = useIsMobile();
  // Permissions decide about whole sections: without this one, the chair and status pills are left
  // out, while the task, blocked and calendar pills remain.
  const canSeeAppointments = useCan({ on: 'appointments', action: 'read_any' }).ok;
  // A user who sees only their own appointments needs no choice of doctors.
  const canSeeOthers = useCan({ on: 'non_own_appointments', action: 'read_basic' }).ok;
  const doctors = useDoctors();
  const chairs = useChairs();
  const assignees = useAssigneePillSources();
  const { colleagues, roles, memberCalendars } = useColleagueCalendars();
  // Must be computed from the same filters, visibility and calendars that change uses below,
  // because it serves there as the previous selection.
  const selection = selectedValuesOf(filters, visibility, memberCalendars);

  // The doctor axis has a value of its own for all doctors. As long as that value is selected, no
  // single doctor counts as chosen.
  const isDoctorChosen = !selection.includes(pillValue(AXIS.doctor, ALL_KEY));
  // Looks just at colleagues whose calendars are listed now. With a and b listed, hiding b gives
  // true, while a hidden id of somebody not listed doesn't count.
  const isAnyHidden = memberCalendars.userIds.some((id) => visibility.hiddenRemoteCalendarUserIds.includes(id));

  // The pills report the whole new selection, not the pill that was pressed, so the previous
  // selection goes along for comparison. Values are turned into strings to match the type that the
  // selection uses.
  const change = (next: readonly unknown[]) => {
    const result = applyQuickFilterSelection({
      filters,
      visibility,
      previous: selection,
      next: next.map(String),
      memberCalendars,
    });
    // No result means that nothing has to change. Otherwise the result holds either filters or
    // visibility, so one press calls one of the two setters.
    if (!result) return;
    if ('filters' in result) setFilters(result.filters);
    else onCalendarVisibilityChange(result.visibility);
  };

  return (
    <QuickActionPills
      {...LOOK}
      openOnHover
      accessibilityLabel="تصفية التقويم"
      testID="appointment-quick-filters"
      selectedValues={selection}
      onSelectionChange={change}
      pills={joinPillSections([
        { key: 'doctors', pills: canSeeOthers ? doctorPills(doctors, !isMobile, isDoctorChosen) : [] },
        {
          key: 'appointments',
          pills: canSeeAppointments ? [...(chairs.length > 1 ? [chairPills(chairs)] : []), STATUS_PILLS] : [],
        },
        { key: 'others', pills: [taskPills(assignees), blockedPills(assignees)] },
        {
          key: 'calendars',
          pills: [
            ...(colleagues.length > 0 ? [colleaguePills(colleagues, roles, isAnyHidden)] : []),
            {
              kind: 'custom',
              key: 'ownCalendars',
              isActive: visibility.hiddenOwnExternalCalendarIds.length > 0,
              // The own calendars need a control of their own in place of a plain pill. It reports
              // a new visibility straight to the caller, without passing through change.
              render: ({ size }) => (
                <ExternalCalendarsPill
                  calendarVisibility={visibility}
                  onCalendarVisibilityChange={onCalendarVisibilityChange}
                  size={size}
                />
              ),
            },
          ],
        },
      ])}
    />
  );
}

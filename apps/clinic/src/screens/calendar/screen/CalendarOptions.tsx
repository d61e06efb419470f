/*
 * Gathers what the calendar's options menu shows and does, and mounts the editor of working hours
 * beside it. The values come from the calendar's props, from feature flags and permissions, and
 * from shared observables for the schedule, the prayer times and the open editor. In list mode the
 * choices of columns, hidden days, hidden hours and prayer times are withheld. The editor's open
 * state lives in hoursEditor$, outside the menu, so closing the menu leaves the editor standing.
 */
import { useValue } from '@legendapp/state/react';
import { type ComponentProps, Suspense } from 'react';
import { isFitCellHeight } from '#/components/calendar/zoom/cellHeights';
import type { ResolvedCalendarColumns } from '#/components/calendar/zoom/columnChoices';
import type { useCalendarZoom } from '#/components/calendar/zoom/useCalendarZoom';
import { setColumnPreference } from '#/components/calendar/zoom/zoomSettings';
import { useLazyLayer } from '#/components/layers/useLazyLayer';
import { useOpenState } from '#/components/layers/useOpenState';
import { lazyPart } from '#/components/lazyPart';
import { useIsAtRest } from '#/components/useIsAtRest';
import { useSystem } from '#/library/data/liveQueries';
import { isHideOffHoursEnabled$, isPrayerTimesEnabled$, resolvePrayerTimesEnabled } from '#/library/flags/featureFlags';
import { useCan } from '#/library/permissions/useCan';
import { useOrganization } from '#/library/user/organizationContext';
import { OrganizationScheduleOptionsButton } from '#/records/schedules/editor/OrganizationScheduleOptionsButton';
import { useClinicPrayerTimes } from '#/records/schedules/prayerTimes/useClinicPrayerTimes';
import { useIsOrganizationScheduleUnset } from '#/records/schedules/week/useIsOrganizationScheduleUnset';
import { SCHEDULE_EDIT_ABILITY } from '#/records/schedules/week/useScheduleSubjects';
import { showVisitsOutside } from '../closedVisits/closedVisits';
import { AppointmentsExportButton } from '../export/AppointmentsExportButton';
import { CalendarOptionsMenu } from '../options/CalendarOptionsMenu';
import { workingHoursOf } from '../pages/shownHours';
import { showPrayerTimes$ } from '../prayerTimes/calendarPrayers';
import { usePublishPrayerTimes } from '../prayerTimes/usePublishPrayerTimes';
import { closeHoursEditor, hoursEditor$, openHoursEditor } from '../state/calendarForms';
import { workSchedule$ } from '../workHours/calendarHours';

const ScheduleEditorLayer = lazyPart(() => import('#/records/schedules/editor/ScheduleEditorLayer'));

/**
 * The export button's props are collected in the rest object and handed on whole, so a new
 * required prop of that button must be passed in here as well.
 */
type Props = ComponentProps<typeof AppointmentsExportButton> & {
  columns: ResolvedCalendarColumns;
  /**
   * Undefined unless one of several days is shown alone.
   */
  leaveDay: (() => void) | undefined;
  zoom: ReturnType<typeof useCalendarZoom>;
  /** Whether the calendar is shown as a list, which has neither hours nor columns. */
  isAgenda: boolean;
  /** Whether the user may choose between the list and the grid. */
  canChooseList: boolean;
};

/** The menu of the calendar's options, with its zoom, working hours, prayer times and export. */
export function CalendarOptions({ columns, leaveDay, zoom, isAgenda, canChooseList, ...shown }: Props) {
  const hasPrayerTimes = resolvePrayerTimesEnabled(useValue(isPrayerTimesEnabled$)) && !isAgenda;
  // The hook stands to the left of the && so that it runs on every render; behind it, the order of
  // hooks would change with the flag.
  const prayerTimes = useClinicPrayerTimes(useIsAtRest() && hasPrayerTimes);
  // The user's switch decides what is published to the calendar, not what is fetched: the menu's
  // row still gets its prayer times while they are switched off.
  usePublishPrayerTimes(useValue(showPrayerTimes$) && hasPrayerTimes ? prayerTimes.location : null);
  // Work that goes on past midnight begins and ends the day: all hours between stay, too.
  const hasOffHours = workingHoursOf(useValue(workSchedule$)) !== undefined;
  // Counted from the page that is shown, not from the preference: a single opened day gives 1 here
  // even if the user has chosen five.
  const { numColumns } = shown.page.axis;
  const menu = useOpenState({});
  // The member also serves as the editor's key, so changing to another member mounts a new editor
  // instead of carrying over unsaved state.
  const { isOpen: isScheduleOpen, memberId } = useValue(hoursEditor$);
  // Whether the editor is mounted (isWanted) and whether it is open (isOpen) are separate answers,
  // and the JSX below needs both.
  const schedule = useLazyLayer({ isOpen: isScheduleOpen, onClose: closeHoursEditor });
  const { db } = useSystem();
  const { organizationId } = useOrganization();
  const canSetSchedule = useCan(SCHEDULE_EDIT_ABILITY).ok;
  // The missing schedule is pointed out just to those who may set it.
  const isScheduleUnset = useIsOrganizationScheduleUnset() && canSetSchedule;
  return (
    <>
      <CalendarOptionsMenu
        openState={{ isOpen: menu.isOpen, onOpen: menu.open, onClose: menu.close }}
        onZoomIn={zoom.zoomIn}
        onZoomOut={zoom.zoomOut}
        onZoomReset={zoom.reset}
        onZoomFit={zoom.fit}
        shownCellHeight={zoom.shownHeight}
        fitCellHeight={zoom.fitHeight}
        isFit={isFitCellHeight(zoom.zoom.cellHeight)}
        columns={isAgenda ? undefined : columns}
        list={
          canChooseList
            ? {
                isShown: isAgenda,
                // The list has no setting of its own. It follows from 'auto' on a phone that is
                // too narrow, while 1 counts as the user's own number of days and so brings the
                // grid back.
                onChange: (isWanted) => setColumnPreference(columns.autoCount, isWanted ? 'auto' : 1),
              }
            : undefined
        }
        renderedColumns={numColumns}
        leaveDay={leaveDay}
        isSingleDayView={numColumns === 1}
        showHideOffDays={!isAgenda}
        showHideOffHours={useValue(isHideOffHoursEnabled$) && hasOffHours && !isAgenda}
        prayerTimesRow={hasPrayerTimes && prayerTimes.status !== 'loading' ? prayerTimes : undefined}
        scheduleUnset={isScheduleUnset}
        scheduleButton={
          <OrganizationScheduleOptionsButton
            isUnset={isScheduleUnset}
            onPress={() => {
              menu.close();
              // No member is named, since this button is about the organization's schedule.
              openHoursEditor(null);
            }}
          />
        }
        exportButton={<AppointmentsExportButton {...shown} />}
      />
      {schedule.isWanted && (
        <Suspense fallback={null}>
          <ScheduleEditorLayer
            key={memberId}
            memberId={memberId}
            isOpen={schedule.isOpen}
            onClose={schedule.close}
            onSaved={(change) => void showVisitsOutside(db, organizationId, change)}
          />
        </Suspense>
      )}
    </>
  );
}

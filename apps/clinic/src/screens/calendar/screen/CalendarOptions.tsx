import { useValue } from '@legendapp/state/react';
import type { ComponentProps } from 'react';
import { isFitCellHeight } from '../../../components/calendar/zoom/cellHeights';
import type { ResolvedCalendarColumns } from '../../../components/calendar/zoom/columnChoices';
import type { useCalendarZoom } from '../../../components/calendar/zoom/useCalendarZoom';
import { useIsAtRest } from '../../../components/useIsAtRest';
import {
  isHideOffHoursEnabled$,
  isPrayerTimesEnabled$,
  resolvePrayerTimesEnabled,
} from '../../../library/flags/featureFlags';
import { useClinicPrayerTimes } from '../../../records/schedules/prayerTimes/useClinicPrayerTimes';
import { AppointmentsExportButton } from '../export/AppointmentsExportButton';
import { CalendarOptionsMenu } from '../options/CalendarOptionsMenu';
import { showPrayerTimes$ } from '../prayerTimes/calendarPrayers';
import { usePublishPrayerTimes } from '../prayerTimes/usePublishPrayerTimes';

type Props = ComponentProps<typeof AppointmentsExportButton> & {
  columns: ResolvedCalendarColumns;
  zoom: ReturnType<typeof useCalendarZoom>;
  /** A list has neither hours nor columns. */
  isAgenda: boolean;
};

/** How the calendar is shown; what it shows can also be taken out of the application. */
export function CalendarOptions({ columns, zoom, isAgenda, ...shown }: Props) {
  const hasPrayerTimes = resolvePrayerTimesEnabled(useValue(isPrayerTimesEnabled$)) && !isAgenda;
  const prayerTimes = useClinicPrayerTimes(useIsAtRest() && hasPrayerTimes);
  usePublishPrayerTimes(useValue(showPrayerTimes$) && hasPrayerTimes ? prayerTimes.location : null);
  const { numColumns } = shown.page.axis;
  return (
    <CalendarOptionsMenu
      onZoomIn={zoom.zoomIn}
      onZoomOut={zoom.zoomOut}
      onZoomReset={zoom.reset}
      onZoomFit={zoom.fit}
      shownCellHeight={zoom.shownHeight}
      fitCellHeight={zoom.fitHeight}
      isFit={isFitCellHeight(zoom.zoom.cellHeight)}
      columns={isAgenda ? undefined : columns}
      renderedColumns={numColumns}
      isSingleDayView={numColumns === 1}
      showHideOffDays={!isAgenda}
      showHideOffHours={useValue(isHideOffHoursEnabled$) && !isAgenda}
      prayerTimesRow={hasPrayerTimes && prayerTimes.status !== 'loading' ? prayerTimes : undefined}
      exportButton={<AppointmentsExportButton {...shown} />}
    />
  );
}

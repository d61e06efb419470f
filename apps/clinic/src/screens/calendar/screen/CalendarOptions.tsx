import { useValue } from '@legendapp/state/react';
import { endOfDay } from 'date-fns';
import type { DayAxis } from '../../../components/calendar/dayAxis';
import { isFitCellHeight } from '../../../components/calendar/zoom/cellHeights';
import type { ResolvedCalendarColumns } from '../../../components/calendar/zoom/columnChoices';
import type { useCalendarZoom } from '../../../components/calendar/zoom/useCalendarZoom';
import { ExportMenuButton } from '../../../components/export/ExportMenuButton';
import { useIsAtRest } from '../../../components/useIsAtRest';
import { useSystem } from '../../../library/data/liveQueries';
import { fetchAllDatabaseListRows } from '../../../library/export/fetchAllRows';
import {
  isHideOffHoursEnabled$,
  isPrayerTimesEnabled$,
  resolvePrayerTimesEnabled,
} from '../../../library/flags/featureFlags';
import { useLocale } from '../../../library/locale/LocaleProvider';
import { useOrganization } from '../../../library/user/organizationContext';
import { useClinicPrayerTimes } from '../../../records/schedules/prayerTimes/useClinicPrayerTimes';
import { appointmentsExportConfig } from '../export/appointmentsExportConfig';
import type { AppointmentFilters } from '../filters/calendarFilters';
import { createBuildAppointmentsQuery } from '../items/createBuildAppointmentsQuery';
import { CalendarOptionsMenu } from '../options/CalendarOptionsMenu';
import { showPrayerTimes$ } from '../prayerTimes/calendarPrayers';
import { usePublishPrayerTimes } from '../prayerTimes/usePublishPrayerTimes';

type ShownProps = { axis: DayAxis; filters: AppointmentFilters };

type Props = ShownProps & {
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
  const { numColumns } = shown.axis;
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
      exportButton={<ExportButton {...shown} />}
    />
  );
}

function ExportButton({ axis, filters }: ShownProps) {
  const { organizationId } = useOrganization();
  const { db, dialect, dbHelpers } = useSystem();
  const { locale } = useLocale();
  const buildQuery = createBuildAppointmentsQuery(axis.rangeStart, endOfDay(axis.rangeEnd), filters, organizationId);
  return (
    <ExportMenuButton
      config={appointmentsExportConfig(locale)}
      filters={filters}
      fetchRows={(signal) => fetchAllDatabaseListRows({ buildQuery, signal, db, dialect, dbHelpers })}
      isEmpty={false}
    />
  );
}

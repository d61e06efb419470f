/*
 * Offers the export of the shown days' appointments as a menu option. The rows are not taken from
 * the calendar page: they are queried from the database when the export asks for them, with the
 * page's range and filters. The page's spans only decide whether there is something to export and
 * which tasks the description mentions.
 */
import type { CalendarPage } from '#/components/calendar/weekView.types';
import { ExportMenuButton } from '#/components/export/ExportMenuButton';
import { useSystem } from '#/library/data/liveQueries';
import { fetchAllDatabaseListRows } from '#/library/export/fetchAllRows';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useOrganization } from '#/library/user/organizationContext';
import { type CalendarItemMeta, isAppointment } from '#/records/appointments/block/calendarItem';
import { usePartRemark } from '#/records/team/usePartRemark';
import type { AppointmentFilters } from '../filters/calendarFilters';
import { appointmentsExportConfig } from './appointmentsExportConfig';
import { createBuildExportedQuery } from './createBuildExportedQuery';

type Props = { page: CalendarPage<CalendarItemMeta>; filters: AppointmentFilters };

/** An entry of the calendar's options that exports the appointments of the shown days. */
export function AppointmentsExportButton({ page: { axis, spans }, filters }: Props) {
  const { db, dialect, dbHelpers } = useSystem();
  const { organizationId } = useOrganization();
  const { locale } = useLocale();
  const remarks = usePartRemark('appointments');
  // A task without completed_at counts as open. Spans without meta, and those of other types,
  // match neither case.
  const hasTask = (isCompleted: boolean) =>
    spans.some(({ meta }) => meta?.type === 'task' && Boolean(meta.completed_at) === isCompleted);
  // The file mentions tasks only where the shown days have some.
  const describedFilters = {
    ...filters,
    days: { first: axis.rangeStart, last: axis.rangeEnd },
    showCompletedTasks: filters.showCompletedTasks && hasTask(true),
    showIncompleteTasks: filters.showIncompleteTasks && hasTask(false),
  };
  return (
    <ExportMenuButton
      config={appointmentsExportConfig(locale)}
      filters={describedFilters}
      fetchRows={(toItem, steps) =>
        fetchAllDatabaseListRows({
          table: 'patient_appointments',
          buildQuery: createBuildExportedQuery(axis, filters, organizationId),
          toItem,
          db,
          dialect,
          dbHelpers,
          ...steps,
        })
      }
      remarks={remarks}
      isEmpty={!spans.some(({ meta }) => isAppointment(meta ?? {}))}
      isOption
    />
  );
}

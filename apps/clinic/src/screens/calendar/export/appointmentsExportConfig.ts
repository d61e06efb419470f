/*
 * Configures the file of exported appointments: its title, its columns and the sentences that
 * describe the active filters. The columns are those of a single patient's appointments with the
 * patient's name put in front. Each describer turns one filter's value into a line, or null for
 * none; those that need names look them up in the database by the chosen ids.
 */
import type { ExportConfig } from '#/library/export/ExportConfig';
import { APPOINTMENT_STATUS_LABELS, isStatusFilterActive } from '#/records/appointments/appointmentStatus';
import { patientAppointmentsExportConfig } from '#/records/appointments/patientAppointments/patientAppointmentsExportConfig';
import { formatSelectedPatientsLabel } from '#/records/patients/filters/formatSelectedPatientsLabel';
import { createBuildChosenPatientsQuery } from '#/records/patients/filters/patientNamesQueries';
import { patientNameInFile } from '#/records/patients/namesakes/patientNameInFile';
import { createBuildChairsListQuery } from '#/records/schedules/chairs/createBuildChairsListQuery';
import { readServiceNames } from '#/records/services/readServiceNames';
import { dayInFile, lineOf, treatmentFilterDescribers } from '#/records/treatments/list/treatmentExport';
import type { AppointmentFilters } from '../filters/calendarFilters';

/** The filter's description names up to this many patients, and counts more. */
const MOST_NAMED_PATIENTS = 3;

type Text = string | null;
type Exported = {
  first_name: Text;
  last_name: Text;
  patient_number?: Text;
  treatment_type_name: Text;
  starts_at: Text;
  ends_at: Text;
  notes: Text;
  status: Text;
};

/**
 * A null among the chosen ids means "without one". It is no id to look up, so it is removed here
 * and described separately.
 */
const known = (ids: readonly Text[]) => ids.filter((id) => id !== null);

const DOCTOR = 'الطبيب المعالج';

/** The calendar's filters, and the days that it shows. */
type ExportFilters = AppointmentFilters & { days: { first: Date; last: Date } };

export const appointmentsExportConfig = (locale: string): ExportConfig<Exported, ExportFilters> => ({
  title: 'المواعيد',
  filename: 'appointments',
  columns: {
    patient_name: { header: 'المريض', accessor: patientNameInFile, width: 20 },
    ...patientAppointmentsExportConfig.columns,
  },
  filterDescribers: {
    // Compares the formatted days rather than the dates, since midnight and 23:59 of 22 December
    // are different times but one day, and should read as such.
    days: ({ first, last }) => {
      const [from, to] = [first, last].map((day) => dayInFile(day, locale));
      return from === to ? `اليوم: ${from}` : `الأيام: من ${from} إلى ${to}`;
    },
    patientProfileIds: async (ids, db, organizationId) => {
      // Four or more ids are counted without a query, including any whose patient no longer turns
      // up.
      if (ids.length > MOST_NAMED_PATIENTS) {
        return `المرضى: ${formatSelectedPatientsLabel(ids.length, new Intl.NumberFormat(locale).format)}`;
      }
      const patients = await createBuildChosenPatientsQuery(organizationId, ids)(db).execute();
      // Singular or plural follows the patients found, not the ids chosen: two ids with one match
      // give the singular. No match at all gives no line.
      return lineOf(patients.length > 1 ? 'المرضى' : 'المريض', patients.map(patientNameInFile));
    },
    treatmentTypeIds: async (ids, db, organizationId) =>
      lineOf('الخدمة', [
        ...(await readServiceNames(db, known(ids), organizationId)),
        ids.includes(null) ? 'بدون خدمة' : null,
      ]),
    // Mentioned even if the doctor's name isn't known: a filtered list must not look like everybody's.
    assignedOrganizationMemberIds: async (...chosen) =>
      (await treatmentFilterDescribers(locale).doctors(DOCTOR)(...chosen)) ?? `${DOCTOR}: `,
    assignedChairIds: async (ids, db, organizationId) => {
      // Archived chairs are included, so that a filter on one can still be named.
      const chairs = await createBuildChairsListQuery(organizationId, { includeArchived: true })(db)
        .where('id', 'in', known(ids))
        .execute();
      return lineOf('الكرسي', [...chairs.map(({ name }) => name), ids.includes(null) ? 'بدون كرسي' : null]);
    },
    // A selection that doesn't restrict the list gets no line.
    statuses: (statuses) =>
      isStatusFilterActive(statuses)
        ? lineOf(
            'الحالة',
            statuses.map((status) => APPOINTMENT_STATUS_LABELS[status]),
          )
        : null,
    // The value needn't be read, as a filter that is off isn't described.
    showCompletedTasks: () => 'شامل المهام المكتملة',
    showIncompleteTasks: () => 'شامل المهام غير المكتملة',
    // Unlike the two above, this filter is a word and not a switch, so its value has to be
    // checked.
    appointments: (shown) => (shown === 'none' ? 'بلا مواعيد' : null),
    // Only what is on is described.
    includeCanceled: null,
    // The rest is of what the file lacks: tasks, absences and external calendars.
    tasks: null,
    taskMine: null,
    taskUnassigned: null,
    taskRoles: null,
    taskMembers: null,
    blockedPeriods: null,
    ownCalendars: null,
    memberCalendars: null,
  },
});

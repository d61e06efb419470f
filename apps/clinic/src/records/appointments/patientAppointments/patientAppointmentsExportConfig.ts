/*
 * Describes the export of a patient's appointments: its title, its file name and how each column
 * gets its value from a row. A missing treatment name stays null here, while the list puts a text
 * in its place.
 */
import type { ExportConfig } from '#/library/export/ExportConfig';
import { getAppointmentStatusLabel } from '../appointmentStatus';
import type { PatientAppointmentQueryRow } from './patientAppointmentList';

/**
 * Narrowed to the columns that are exported, so an accessor can't read another one without its
 * being added here.
 */
type Exported = Pick<PatientAppointmentQueryRow, 'treatment_type_name' | 'starts_at' | 'ends_at' | 'notes' | 'status'>;

export const patientAppointmentsExportConfig: ExportConfig<Exported> = {
  title: 'مواعيد المريض',
  filename: 'patient-appointments',
  columns: {
    treatment_type_name: { header: 'نوع المعالجة', accessor: (row) => row.treatment_type_name, width: 20 },
    starts_at: { header: 'يبدأ في', accessor: (row) => row.starts_at, type: 'datetime', width: 16 },
    ends_at: { header: 'ينتهي في', accessor: (row) => row.ends_at, type: 'datetime', width: 16 },
    notes: { header: 'ملاحظات', accessor: (row) => row.notes, width: 30 },
    status: { header: 'الحالة', accessor: (row) => getAppointmentStatusLabel(row.status), width: 10 },
  },
  filterDescribers: {},
};

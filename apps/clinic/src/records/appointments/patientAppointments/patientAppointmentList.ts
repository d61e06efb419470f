/*
 * Turns the rows of the appointments query into one flat list, in which a heading stands before
 * the appointments of each day. The order of the rows is kept and nothing is sorted here, so the
 * query has to deliver the latest first. Each entry carries a `type`, by which the page tells
 * headings from appointments.
 */
import { formatISO } from 'date-fns';
import type { RowOf } from '#/library/data/LiveQuery';
import type { createBuildPatientAppointmentsQuery } from './createBuildPatientAppointmentsQuery';

/**
 * Derived from the query builder, so a column added to its select appears here by itself.
 */
export type PatientAppointmentQueryRow = RowOf<typeof createBuildPatientAppointmentsQuery>;
export type PatientAppointmentListRow = PatientAppointmentQueryRow & { textValue: string };

/** The heading above the appointments of one day. */
export type DayHeader = {
  type: 'header';
  /** As "2026-12-24". */
  date: string;
};
export type PatientAppointmentEntry = DayHeader | (PatientAppointmentListRow & { type: 'item' });

/**
 * The prefix keeps a heading's key apart from the appointments' ids, with which it shares one
 * list.
 */
export const keyOfEntry = (entry: PatientAppointmentEntry) =>
  entry.type === 'header' ? `header-${entry.date}` : entry.id;

/** Groups the appointments by the local day on which they begin, each day below its header. */
export const toPatientAppointmentEntries = (rows: readonly PatientAppointmentQueryRow[]): PatientAppointmentEntry[] => {
  // A Map gives its values back in the order of insertion, so the days come out as their first
  // rows came in.
  const days = new Map<string, PatientAppointmentEntry[]>();
  for (const row of rows) {
    if (!row.starts_at) continue;
    // The local day can differ from the one in the stored text: 2026-05-01T21:30Z is already
    // 2026-05-02 in Damascus.
    const date = formatISO(new Date(row.starts_at), { representation: 'date' });
    // The first row of a day creates its heading, so no heading stands without an appointment.
    const day = days.get(date) ?? [{ type: 'header', date }];
    day.push({ ...row, type: 'item', textValue: row.treatment_type_name ?? 'معالجة بدون اسم' });
    days.set(date, day);
  }
  return [...days.values()].flat();
};

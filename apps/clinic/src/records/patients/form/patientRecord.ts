import { parseJsonArray } from '#/library/data/dbHelpers';
import type { PatientValues } from './submitPatient';

/** A patient as read by lists and pages. Arrays may still be JSON texts, and there may be further columns. */
export type PatientRecord = Omit<PatientValues, 'phone_numbers' | 'label_ids'> & {
  id?: string | null;
  phone_numbers?: PatientValues['phone_numbers'] | string;
  label_ids?: PatientValues['label_ids'] | string;
  reminders_opted_out_at?: string | null;
};

export type PatientFormValues = PatientValues & Pick<PatientRecord, 'id' | 'reminders_opted_out_at'>;

/** The initial values of the form. */
export const toFormValues = (record: PatientRecord | null | undefined): PatientFormValues => {
  const phones = parseJsonArray(record?.phone_numbers as string);
  return {
    ...record,
    first_name: record?.first_name ?? '',
    last_name: record?.last_name ?? '',
    phone_numbers: phones.length > 0 ? phones : [''],
    label_ids: parseJsonArray(record?.label_ids as string),
    agreed_to_reminders_at: record?.agreed_to_reminders_at ?? null,
    reminders_opted_out_at: record?.reminders_opted_out_at ?? null,
  };
};

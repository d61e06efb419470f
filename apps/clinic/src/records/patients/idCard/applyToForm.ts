/*
 * Maps a parsed card to the form's fields and writes those that the card fills.
 */
import type { FormApi } from 'final-form';
import { changeValues } from '#/components/forms/fieldKit/changeValues';
import type { PatientFormValues } from '../form/patientRecord';
import type { Pdf417ParseResult } from './parsePdf417';

/** Writes a card's data into the patient form. Returns false if there is none. */
export const applyToForm = (form: FormApi<PatientFormValues>, { kind, fields }: Pdf417ParseResult): boolean => {
  if (kind !== 'syrian-civil-id') return false;
  const values = {
    first_name: [fields.firstName, fields.middleName].filter(Boolean).join(' '),
    last_name: fields.familyName,
    date_of_birth: fields.dateOfBirthIso,
    address: fields.placeOfBirth,
  };
  // Empty texts and a missing date are left out, so that they don't erase what the form already
  // holds.
  const known: Partial<typeof values> = Object.fromEntries(Object.entries(values).filter(([, value]) => value));
  changeValues(form, known);
  // A card of bare separators, '#####', has the right kind but yields false.
  return Object.keys(known).length > 0;
};

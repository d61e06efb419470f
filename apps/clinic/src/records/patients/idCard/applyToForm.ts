import type { FormApi } from 'final-form';
import type { Pdf417ParseResult } from './parsePdf417';

/** Writes what a card says into the patient's form; false when that is nothing. */
export const applyToForm = (form: FormApi, { kind, fields }: Pdf417ParseResult): boolean => {
  if (kind !== 'syrian-civil-id') return false;
  const values = {
    first_name: [fields.firstName, fields.middleName].filter(Boolean).join(' '),
    last_name: fields.familyName,
    date_of_birth: fields.dateOfBirthIso,
    address: fields.placeOfBirth,
  };
  const known = Object.entries(values).filter(([, value]) => value);
  form.batch(() => {
    for (const [name, value] of known) form.change(name, value);
  });
  return known.length > 0;
};

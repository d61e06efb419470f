import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { type LabValues, submitAddOrEditLab } from './submitAddOrEditLab';

type Options = {
  /** Missing values are not written. */
  values: LabValues;
  /** The lab to edit; none for a new one. */
  labId?: string;
  /** The phone numbers that the form was opened with. */
  openedNumbers?: LabValues['phone_numbers'];
  organizationId: string;
  defaultCountry: string | null;
};

/** Stores a lab and returns its id, or null if another lab has the same name, be it archived or not. */
export const saveLab = (db: Kysely<ClinicDatabase>, { values, labId, organizationId, ...options }: Options) =>
  db.transaction().execute(async (transaction): Promise<string | null> => {
    const name = values.name?.trim();
    const namesake =
      name &&
      (await transaction
        .selectFrom('labs')
        .select('id')
        .where('organization_id', '=', organizationId)
        .where('name', '=', name)
        .where('id', '!=', labId ?? '')
        .executeTakeFirst());
    if (namesake) return null;
    return (await submitAddOrEditLab(transaction, { values, labId, organizationId, ...options })).labId;
  });

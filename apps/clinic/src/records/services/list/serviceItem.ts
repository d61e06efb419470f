/*
 * Gives a service the text that pickers show, and reads a single service through the picker's own
 * query, so both have the same columns.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import type { RowOf } from '#/library/data/LiveQuery';
import { createBuildTreatmentTypeComboboxQuery } from './createBuildTreatmentTypeComboboxQuery';

/**
 * Replaces an empty name as well as a null one.
 */
export const UNNAMED_SERVICE = '(خدمة بدون اسم)';

type Row = RowOf<typeof createBuildTreatmentTypeComboboxQuery>;
export const serviceTextOf = ({ treatment_type_name }: Pick<Row, 'treatment_type_name'>) => ({
  textValue: treatment_type_name || UNNAMED_SERVICE,
});

/** A service in a picker, with the clinic's price. */
export type ServiceItem = Row & ReturnType<typeof serviceTextOf>;

/** Reads one service, also if it is archived. */
export const readServiceItem = async (
  db: Kysely<ClinicDatabase>,
  organizationId: string,
  id: string,
): Promise<ServiceItem | undefined> => {
  // Archived services are included, so a record that refers to one can still show it.
  const row = await createBuildTreatmentTypeComboboxQuery(organizationId, { hideArchived: false })(db)
    .where('treatment_types.id', '=', id)
    .executeTakeFirst();
  // Passes undefined on if no row matches.
  return row && { ...row, ...serviceTextOf(row) };
};

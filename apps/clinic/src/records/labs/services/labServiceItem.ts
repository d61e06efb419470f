import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import type { RowOf } from '#/library/data/LiveQuery';
import { createBuildLabServiceComboboxQuery } from './createBuildLabServiceComboboxQuery';

type Row = RowOf<typeof createBuildLabServiceComboboxQuery>;

/** The text by which a service is shown and searched. It names the lab, because many labs offer the same service. */
export const labServiceTextOf = ({ lab_service_name, lab_name }: Pick<Row, 'lab_service_name' | 'lab_name'>) => ({
  textValue: [lab_service_name, lab_name].filter(Boolean).join(' · '),
});

/** A lab's service in a picker, with its price. */
export type LabServiceItem = Row & ReturnType<typeof labServiceTextOf>;

/** Reads one service, also if it is archived. */
export const readLabServiceItem = async (
  db: Kysely<ClinicDatabase>,
  organizationId: string,
  id: string,
): Promise<LabServiceItem | undefined> => {
  const row = await createBuildLabServiceComboboxQuery(
    organizationId,
    id,
  )(db)
    .where('lab_services.id', '=', id)
    .executeTakeFirst();
  return row && { ...row, ...labServiceTextOf(row) };
};

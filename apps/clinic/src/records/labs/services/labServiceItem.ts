import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import type { RowOf } from '#/library/data/LiveQuery';
import { createBuildLabServiceComboboxQuery } from './createBuildLabServiceComboboxQuery';

type Row = RowOf<typeof createBuildLabServiceComboboxQuery>;

/** Both are searched, and both tell what was chosen: many labs make crowns. */
export const labServiceTextOf = ({ lab_service_name, lab_name }: Pick<Row, 'lab_service_name' | 'lab_name'>) => ({
  textValue: [lab_service_name, lab_name].filter(Boolean).join(' · '),
});

/** A lab's service to choose, with what the lab takes for it. */
export type LabServiceItem = Row & ReturnType<typeof labServiceTextOf>;

/** Also one that is not offered any more, or has just been added. */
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

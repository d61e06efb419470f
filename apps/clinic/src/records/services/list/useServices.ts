import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import type { RowOf } from '../../../library/data/LiveQuery';
import { useSystem } from '../../../library/data/liveQueries';
import { useDatabaseList } from '../../../library/lists/paging/useDatabaseList';
import { useOrganization } from '../../../library/user/organizationContext';
import { createBuildTreatmentTypeComboboxQuery } from './createBuildTreatmentTypeComboboxQuery';
import { useShowPublicTreatmentTypes } from './useShowPublicTreatmentTypes';

const UNNAMED_SERVICE = '(خدمة بدون اسم)';

const readItem = async (db: Kysely<ClinicDatabase>, organizationId: string, id: string) => {
  const service = await createBuildTreatmentTypeComboboxQuery(organizationId, { hideArchived: false })(db)
    .where('treatment_types.id', '=', id)
    .executeTakeFirst();
  return service && toItem(service);
};

type Row = RowOf<typeof createBuildTreatmentTypeComboboxQuery>;
const nameOf = ({ treatment_type_name }: Pick<Row, 'treatment_type_name'>) => ({
  textValue: treatment_type_name || UNNAMED_SERVICE,
});
const toItem = (row: Row) => ({ ...row, ...nameOf(row) });

/** A service to choose, with what the clinic takes for it. */
export type ServiceItem = ReturnType<typeof toItem>;

/** The clinic's services to pick from. */
export const useServices = ({ hideArchived }: { hideArchived: boolean }) => {
  const { db } = useSystem();
  const { organizationId } = useOrganization();
  const showPublic = useShowPublicTreatmentTypes();
  const list = useDatabaseList({
    key: ['services', organizationId, hideArchived, showPublic],
    name: 'services:picker',
    autoFilter: true,
    buildQuery: createBuildTreatmentTypeComboboxQuery(organizationId, { hideArchived, showPublic }),
    getTextValueWithExtraPropsForItem: nameOf,
  });
  /** Also one that is not offered any more, or has just been added. */
  const readService = (id: string) => readItem(db, organizationId, id);
  return {
    ...list,
    readService,
    getTextValueWithExtraPropsForItem: async ({ key }: { key: string | null }) =>
      (await readService(key ?? '')) ?? { textValue: UNNAMED_SERVICE },
  };
};

import type { RowOf } from '../../../library/data/LiveQuery';
import { useSystem } from '../../../library/data/liveQueries';
import { useDatabaseList } from '../../../library/lists/paging/useDatabaseList';
import { useOrganization } from '../../../library/user/organizationContext';
import { createBuildLabServiceComboboxQuery } from './createBuildLabServiceComboboxQuery';

type Row = RowOf<typeof createBuildLabServiceComboboxQuery>;

/** Both are searched, and both tell what was chosen: many labs make crowns. */
const nameOf = ({ lab_service_name, lab_name }: Pick<Row, 'lab_service_name' | 'lab_name'>) => ({
  textValue: [lab_service_name, lab_name].filter(Boolean).join(' · '),
});

/** A lab's service to choose, with what the lab takes for it. */
export type LabServiceItem = Row & ReturnType<typeof nameOf>;

/** The services that labs offer the clinic, also the one that lab work was ordered by. */
export const useLabServices = (keepLabServiceId: string | null) => {
  const { db } = useSystem();
  const { organizationId } = useOrganization();
  const list = useDatabaseList({
    key: ['lab-services', organizationId, keepLabServiceId],
    autoFilter: true,
    buildQuery: createBuildLabServiceComboboxQuery(organizationId, keepLabServiceId),
    getTextValueWithExtraPropsForItem: nameOf,
  });
  /** Also one that has just been added. */
  const readLabService = async (id: string): Promise<LabServiceItem | undefined> => {
    const row = await createBuildLabServiceComboboxQuery(
      organizationId,
      id,
    )(db)
      .where('lab_services.id', '=', id)
      .executeTakeFirst();
    return row && { ...row, ...nameOf(row) };
  };
  return {
    ...list,
    readLabService,
    getTextValueWithExtraPropsForItem: async ({ key }: { key: string | null }) =>
      (await readLabService(key ?? '')) ?? { textValue: '(خدمة مخبرية محذوفة)' },
  };
};

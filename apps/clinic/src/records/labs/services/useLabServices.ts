/*
 * Feeds a picker of lab services: the paged list comes from a query for the current clinic, and
 * the text of a single key from a separate read. The kept service is part of the list's key,
 * because the query depends on it.
 */
import { useSystem } from '#/library/data/liveQueries';
import { useDatabaseList } from '#/library/lists/paging/useDatabaseList';
import { useOrganization } from '#/library/user/organizationContext';
import { createBuildLabServiceComboboxQuery } from './createBuildLabServiceComboboxQuery';
import { labServiceTextOf, readLabServiceItem } from './labServiceItem';

/** The lab services to pick from, and `keepLabServiceId` even if it is archived. */
export const useLabServices = (keepLabServiceId: string | null) => {
  const { db } = useSystem();
  const { organizationId } = useOrganization();
  const list = useDatabaseList({
    key: ['lab-services', organizationId, keepLabServiceId],
    autoFilter: true,
    buildQuery: createBuildLabServiceComboboxQuery(organizationId, keepLabServiceId),
    getTextValueWithExtraPropsForItem: labServiceTextOf,
  });
  return {
    ...list,
    // Stands after the spread to replace the list's own function.
    getTextValueWithExtraPropsForItem: async ({ key }: { key: string | null }) =>
      (await readLabServiceItem(db, organizationId, key ?? '')) ?? { textValue: '(خدمة مخبرية محذوفة)' },
  };
};

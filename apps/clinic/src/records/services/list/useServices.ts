/*
 * Connects the picker's query to a searchable list for the open clinic. The list's key holds each
 * value that the query is built from, so a change of clinic or option can't be taken for the same
 * list.
 */
import { useSystem } from '#/library/data/liveQueries';
import { useDatabaseList } from '#/library/lists/paging/useDatabaseList';
import { useOrganization } from '#/library/user/organizationContext';
import { createBuildTreatmentTypeComboboxQuery } from './createBuildTreatmentTypeComboboxQuery';
import { readServiceItem, serviceTextOf, UNNAMED_SERVICE } from './serviceItem';
import { useShowPublicTreatmentTypes } from './useShowPublicTreatmentTypes';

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
    getTextValueWithExtraPropsForItem: serviceTextOf,
  });
  return {
    ...list,
    // Must follow the spread to replace the list's own lookup. It reads the database, so a chosen
    // service gets its text even when the list leaves it out as archived.
    getTextValueWithExtraPropsForItem: async ({ key }: { key: string | null }) =>
      (await readServiceItem(db, organizationId, key ?? '')) ?? { textValue: UNNAMED_SERVICE },
  };
};

import { useMemo } from 'react';
import { useDatabaseList } from '#/library/lists/paging/useDatabaseList';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { createBuildTreatmentTypeComboboxQuery } from '../list/createBuildTreatmentTypeComboboxQuery';
import { offeredServices } from './offeredServices';

/** Names the rows that have no service. */
export const NO_TREATMENT_LABEL = '(بدون خدمة)';

type Options = {
  /** Under which the list is kept, and its queries are timed. */
  listName?: string;
  /** Offers only these, as those that occur in the list. */
  allowedIds?: ReadonlySet<string>;
};

/** The clinic's services to filter by. */
export const useTreatmentTypeFilterOptions = (
  selectedIds: readonly (string | null)[],
  { listName = 'appointments:treatment-type-filter', allowedIds }: Options = {},
) => {
  const organizationId = useNullableOrganization().organizationId ?? '';
  const list = useDatabaseList({
    key: [listName, organizationId],
    name: listName,
    autoFilter: true,
    skipCount: true,
    buildQuery: createBuildTreatmentTypeComboboxQuery(organizationId, { hideArchived: false }),
    getTextValueWithExtraPropsForItem: ({ treatment_type_name }) => ({ textValue: treatment_type_name || '' }),
  });
  return {
    ...list,
    items: useMemo(() => offeredServices(list.items, selectedIds, allowedIds), [list.items, selectedIds, allowedIds]),
  };
};

export type TreatmentTypeFilterOptions = ReturnType<typeof useTreatmentTypeFilterOptions>;

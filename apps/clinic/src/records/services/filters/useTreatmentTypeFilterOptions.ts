import { useMemo } from 'react';
import { useDatabaseList } from '#/library/lists/paging/useDatabaseList';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { useShowPublicTreatmentTypes } from '../list/useShowPublicTreatmentTypes';
import { createBuildFilterServicesQuery } from './createBuildFilterServicesQuery';
import { offeredServices } from './offeredServices';

/** The label of the option for rows without a service. */
export const NO_TREATMENT_LABEL = '(بدون خدمة)';

type Options = {
  /** The list's cache key, and its name in performance measurements. */
  listName?: string;
  /** Offers only these services, such as those that occur in the list. */
  allowedIds?: ReadonlySet<string>;
};

/** The clinic's services to filter by. */
export const useTreatmentTypeFilterOptions = (
  selectedIds: readonly (string | null)[],
  { listName = 'appointments:treatment-type-filter', allowedIds }: Options = {},
) => {
  const organizationId = useNullableOrganization().organizationId ?? '';
  const showPublic = useShowPublicTreatmentTypes();
  const list = useDatabaseList({
    key: [listName, organizationId, showPublic],
    name: listName,
    autoFilter: true,
    skipCount: true,
    buildQuery: createBuildFilterServicesQuery(organizationId, showPublic),
    getTextValueWithExtraPropsForItem: ({ treatment_type_name }) => ({ textValue: treatment_type_name || '' }),
  });
  return {
    ...list,
    items: useMemo(() => offeredServices(list.items, selectedIds, allowedIds), [list.items, selectedIds, allowedIds]),
  };
};

export type TreatmentTypeFilterOptions = ReturnType<typeof useTreatmentTypeFilterOptions>;

/*
 * Makes the pill with which a tab filters by service, as a list of one entry, or of none without
 * the right to view treatment types. The options are limited to the type ids that the page allows,
 * and the caller keeps the chosen ids in the page state.
 */
import { useMemo } from 'react';
import { listOrNull } from '#/library/lists/selections';
import { useCan } from '#/library/permissions/useCan';
import { TreatmentTypeQuickFilterPopover } from '#/records/services/filters/TreatmentTypeQuickFilterPopover';
import { useTreatmentTypeFilterOptions } from '#/records/services/filters/useTreatmentTypeFilterOptions';
import type { AccountPill } from '#/screens/transactions/accounts/pills/AccountPills';
import { useMemberPage } from '../useMemberPage';

type Services = {
  /** The tab's name, as "member-transactions". */
  name: string;
  ids: readonly (string | null)[] | null;
  onChange: (ids: string[] | null) => void;
};

/** The pill that filters by the services of the member's treatments; none for those who may not see the price list. */
export const useServicesPill = ({ name, ids, onChange }: Services): AccountPill[] => {
  const { allowedTypeIds } = useMemberPage();
  // Memoized so that the options receive the same set until the page's ids change.
  const allowedIds = useMemo(() => new Set(allowedTypeIds), [allowedTypeIds]);
  const selectedIds = ids ?? [];
  const options = useTreatmentTypeFilterOptions(selectedIds, { listName: `${name}:treatment-type-filter`, allowedIds });
  // Comes after the other hooks, which have to run in the same order on every render, with the
  // right or without it.
  if (!useCan({ on: 'treatment_types', action: 'view' }).ok) return [];
  return [
    {
      kind: 'custom',
      key: 'treatment-types',
      isActive: selectedIds.length > 0,
      // Null ids are dropped from the choice, and an empty choice is reported as null, which is
      // how the state says "no filter".
      render: (look) => (
        <TreatmentTypeQuickFilterPopover
          {...look}
          options={options}
          selectedIds={selectedIds}
          onChange={(chosen) => onChange(listOrNull(chosen.filter((id) => id !== null)))}
          testIDPrefix={`${name}-treatment-types`}
        />
      ),
    },
  ];
};

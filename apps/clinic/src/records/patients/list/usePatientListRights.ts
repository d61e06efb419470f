import { allOf, type PermissionKey, permissionOf } from '@quorvelane/domain/permissions';
import { useMemo } from 'react';
import { usePermissionChecker } from '#/library/permissions/permissionChecker';
import type { ReadableBills } from './createBuildQuery';

/**
 * The filters and sums that are correct for this member. Rows that the member may not read are not on the device, so
 * filters that need them would silently give wrong results. Sums need all their parts: the price of a colleague's
 * treatment may be on the device without its payments. `bills` tells whose treatments have both.
 */
export const usePatientListRights = () => {
  const checker = usePermissionChecker();
  return useMemo(() => {
    const may = (...keys: PermissionKey[]) => checker?.can(allOf(keys.map(permissionOf))) ?? false;
    const bills: ReadableBills = {
      memberId: checker?.memberId ?? null,
      own: may('own_treatments.read', 'own_transactions.read'),
      others: may('non_own_treatments.read_basic', 'non_own_transactions.read'),
    };
    return {
      bills,
      usableFilters: {
        overdue: bills.own || bills.others,
        // Credit belongs to no doctor, so the right to read "own" transactions doesn't include it.
        hasBalance: may('non_own_transactions.read'),
        treatmentCompleted: may('non_own_treatments.read_basic'),
        labelIds: may('patient_labels.view'),
      },
    };
  }, [checker]);
};

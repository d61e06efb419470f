import { allOf, type PermissionKey, permissionOf } from '@quorvelane/domain/permissions';
import { useMemo } from 'react';
import { usePermissionChecker } from '#/library/permissions/permissionChecker';
import type { ReadableBills } from './createBuildQuery';

/**
 * What the list can tell this member. Rows that somebody may not read are not on the device: a filter that needs them
 * would give wrong names without a word. A sum needs all of its parts, too: the price of a colleague's treatment may be
 * here without what was paid for it. `bills` says whose are whole.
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
        // What was paid ahead belongs to no doctor.
        hasBalance: may('non_own_transactions.read'),
        treatmentCompleted: may('non_own_treatments.read_basic'),
        labelIds: may('patient_labels.view'),
      },
    };
  }, [checker]);
};

import { type Ability, classifyTransaction, type WriteOperation } from '@quorvelane/domain/permissions';
import { isOfKind, MEMBER_PAYMENT_KINDS } from '@quorvelane/domain/transactionKinds';
import { useMemo } from 'react';
import { usePermissionChecker } from '../../../library/permissions/permissionChecker';
import { useCan } from '../../../library/permissions/useCan';
import type { TransactionListRow } from '../list/TransactionListRow';

const keyOf = ({ on, action }: Ability) => `${on}.${action}`;
const useAllowed = (ability: Ability) => (useCan(ability).ok ? [keyOf(ability)] : []);

/** Which money rows the viewer may change and delete by themselves: transfers only as a whole. */
export const useTransactionRowGates = () => {
  const viewerMemberId = usePermissionChecker()?.memberId ?? '';
  const allowed = [
    ...useAllowed({ on: 'own_transactions', action: 'write' }),
    ...useAllowed({ on: 'own_transactions', action: 'delete' }),
    ...useAllowed({ on: 'non_own_transactions', action: 'write' }),
    ...useAllowed({ on: 'non_own_transactions', action: 'delete' }),
    ...useAllowed({ on: 'own_org_expenses', action: 'edit' }),
    ...useAllowed({ on: 'own_org_expenses', action: 'delete' }),
    ...useAllowed({ on: 'non_own_org_expenses', action: 'edit' }),
    ...useAllowed({ on: 'non_own_org_expenses', action: 'delete' }),
    ...useAllowed({ on: 'wallet_balancing', action: 'delete' }),
  ].join(' ');
  return useMemo(() => {
    const gate = (op: WriteOperation) => (row: TransactionListRow) => {
      // Nobody changes alone what the clinic has paid them, not even for their own treatments.
      const treatmentId = isOfKind(MEMBER_PAYMENT_KINDS, row.kind) ? null : row.treatment_id;
      const needed = classifyTransaction({
        op,
        treatmentId,
        treatmentAssignedMemberId: row.assigned_organization_member_id,
        kind: row.kind,
        createdByMemberId: row.created_by_member_id,
        viewerMemberId,
      });
      return !row.patient_archived_at && allowed.split(' ').includes(keyOf(needed));
    };
    return { canEdit: gate('update'), canDelete: gate('delete') };
  }, [allowed, viewerMemberId]);
};

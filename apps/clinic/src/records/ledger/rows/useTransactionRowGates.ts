/*
 * Decides for each row whether the viewer may edit or delete it. The hook first collects the
 * abilities that the viewer has, then builds two gates that look up the ability a row needs.
 * Payments to members take a path of their own, on which the payee matters too; for all other
 * kinds `classifyTransaction` names the ability.
 */
import { type Ability, classifyTransaction, mayPayTo, type WriteOperation } from '@quorvelane/domain/permissions';
import { isOfKind, MEMBER_PAYMENT_KINDS } from '@quorvelane/domain/transactionKinds';
import { useMemo } from 'react';
import { usePermissionChecker } from '#/library/permissions/permissionChecker';
import { useCan } from '#/library/permissions/useCan';
import type { TransactionListRow } from '../list/TransactionListRow';

const keyOf = ({ on, action }: Ability) => `${on}.${action}`;
/**
 * Calls a hook, so the list below must keep its length and order between renders. A denied ability
 * gives an empty array, which the spread drops.
 */
const useAllowed = (ability: Ability) => (useCan(ability).ok ? [keyOf(ability)] : []);

/** Whether the member may edit or delete a single transaction. Rows of a transfer can only be changed together. */
export const useTransactionRowGates = () => {
  const viewer = usePermissionChecker();
  // Joined into a string because strings are compared by value: a new array on each render would
  // defeat the `useMemo` below.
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
    ...useAllowed({ on: 'member_payouts', action: 'edit' }),
    ...useAllowed({ on: 'member_payouts', action: 'delete' }),
  ].join(' ');
  return useMemo(() => {
    const gate = (op: Exclude<WriteOperation, 'insert'>) => (row: TransactionListRow) => {
      if (isOfKind(MEMBER_PAYMENT_KINDS, row.kind)) {
        const isAllowed = allowed.split(' ').includes(`member_payouts.${op === 'update' ? 'edit' : 'delete'}`);
        return isAllowed && viewer !== null && mayPayTo(row.payee_organization_association_id, viewer);
      }
      const needed = classifyTransaction({
        op,
        treatmentId: row.treatment_id,
        treatmentAssignedMemberId: row.assigned_organization_member_id,
        kind: row.kind,
        createdByMemberId: row.created_by_member_id,
        viewerMemberId: viewer?.memberId ?? '',
      });
      // Split before the lookup, since a search in the joined string would find
      // `own_transactions.write` inside `non_own_transactions.write`.
      return allowed.split(' ').includes(keyOf(needed));
    };
    const mayUpdate = gate('update');
    // Transactions of archived patients can't be edited, but still be deleted if they were recorded by mistake.
    const canEdit = (row: TransactionListRow) => !row.patient_archived_at && mayUpdate(row);
    return { canEdit, canDelete: gate('delete') };
  }, [allowed, viewer]);
};

import type { Ability } from '@quorvelane/domain/permissions';
import { usePermissionChecker } from '#/library/permissions/permissionChecker';
import { useCan, useCanAll } from '#/library/permissions/useCan';
import { hasOwnMoney } from '#/records/team/hasOwnMoney';

/** The abilities needed to read all income and expenses. */
const ADDED_UP: readonly Ability[] = [
  { on: 'insights', action: 'view' },
  { on: 'non_own_transactions', action: 'read' },
  { on: 'org_expenses', action: 'read' },
  { on: 'own_org_expenses', action: 'read' },
  { on: 'non_own_org_expenses', action: 'read' },
];
const NOTHING_ELSE: readonly Ability[] = [];

/**
 * Whether the user can read all transactions that the clinic's totals add up. With only some of them, the totals would
 * be wrong. `others` are the abilities needed for a total that counts more than income and expenses.
 */
export const useReadsAllMoney = (others = NOTHING_ELSE): boolean => {
  const roles = usePermissionChecker()?.roles ?? [];
  const { ok: readsOthers } = useCanAll([...ADDED_UP, ...others]);
  const { ok: readsOwn } = useCan({ on: 'own_transactions', action: 'read' });
  return readsOthers && (readsOwn || !hasOwnMoney(roles));
};

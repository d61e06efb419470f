import type { Ability } from '@quorvelane/domain/permissions';
import { usePermissionChecker } from '#/library/permissions/permissionChecker';
import { useCan, useCanAll } from '#/library/permissions/useCan';
import { hasOwnMoney } from './hasOwnMoney';

/** The rights to read everything that income and expenses consist of. */
const ADDED_UP: readonly Ability[] = [
  { on: 'insights', action: 'view' },
  { on: 'non_own_transactions', action: 'read' },
  { on: 'org_expenses', action: 'read' },
  { on: 'own_org_expenses', action: 'read' },
  { on: 'non_own_org_expenses', action: 'read' },
];
const NOTHING_ELSE: readonly Ability[] = [];

/**
 * Whether the viewer's device holds all that sums of the clinic's money add up: with a part of it, they would be wrong.
 * `others` is what a sum counts besides income and expenses.
 */
export const useReadsAllMoney = (others = NOTHING_ELSE): boolean => {
  const roles = usePermissionChecker()?.roles ?? [];
  const { ok: readsOthers } = useCanAll([...ADDED_UP, ...others]);
  const { ok: readsOwn } = useCan({ on: 'own_transactions', action: 'read' });
  return readsOthers && (readsOwn || !hasOwnMoney(roles));
};

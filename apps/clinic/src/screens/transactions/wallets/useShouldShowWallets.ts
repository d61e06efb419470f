import type { Ability } from '@quorvelane/domain/permissions';
import { usePermissionChecker } from '../../../library/permissions/permissionChecker';
import { useCan, useCanAll } from '../../../library/permissions/useCan';

/** All that wallets add up. */
const ADDED_UP: readonly Ability[] = [
  { on: 'insights', action: 'view' },
  { on: 'non_own_transactions', action: 'read' },
  { on: 'org_expenses', action: 'read' },
  { on: 'own_org_expenses', action: 'read' },
  { on: 'non_own_org_expenses', action: 'read' },
  { on: 'wallet_balancing', action: 'read' },
  { on: 'wallet_transfers', action: 'read' },
];
/** Only they have treatments, and so money, of their own. */
const ROLES_WITH_OWN_MONEY = ['owner', 'admin', 'doctor'];

/** Whether the viewer may know what lies in the wallets: whoever may not see a part of it would see a wrong sum. */
export const useShouldShowWallets = (): boolean => {
  const roles = usePermissionChecker()?.roles ?? [];
  const { ok: readsOthers } = useCanAll(ADDED_UP);
  const { ok: readsOwn } = useCan({ on: 'own_transactions', action: 'read' });
  return readsOthers && (readsOwn || !roles.some((role) => ROLES_WITH_OWN_MONEY.includes(role)));
};

/*
 * Adds the receptionist to the clinic: an account, her introduction, a membership with her roles,
 * and one override for each extra right. An existing account with her email ends the call at once,
 * so rights added to the list later don't reach a demonstration that already has her.
 */
import { type PermissionKey, permissionOf } from '@quorvelane/domain/permissions';
import type { Services } from '../services.ts';
import { stableId } from '../store/stableId.ts';
import { applyChange } from '../sync/applyChange.ts';
import { RECEPTIONIST } from './content/people.ts';
import { emailOf, introduce, openAccounts } from './team.ts';

/** To tell patients what they owe, and to take their money for whichever doctor. */
const RIGHTS: readonly PermissionKey[] = [
  'non_own_treatments.read_extra',
  'non_own_transactions.read',
  'non_own_transactions.add',
  'non_own_transactions.write',
  'non_own_transactions.delete',
  'wallets.read',
];

/** She comes when the clinic stands, so that older demonstrations get her too. */
export const hireReceptionist = async (services: Services, clinicId: string, now: Date): Promise<void> => {
  if (services.accounts.findAccount({ email: emailOf(RECEPTIONIST) })) return;
  // The account is awaited before the transaction, whose callback runs without awaiting. Its id
  // goes into all rows below.
  const [userId = ''] = await openAccounts(services, [RECEPTIONIST]);
  const at = now.toISOString();
  const place = { organization_id: clinicId, user_id: userId, created_at: at, updated_at: at };
  // The last part tells her rows apart: `membership` for one, the name of the right for each of
  // the others.
  const idOf = (what: string) => stableId('demo', clinicId, RECEPTIONIST.key, what);
  services.store.transaction(() => {
    introduce(services, [RECEPTIONIST], [userId]);
    applyChange(services, null, {
      table: 'user_organization_associations',
      id: idOf('membership'),
      row: { ...place, roles: JSON.stringify(RECEPTIONIST.roles) },
    });
    for (const right of RIGHTS) {
      // `permissionOf` turns the key into the columns that name the permission; `place` adds
      // clinic, user and times.
      const row = { ...place, ...permissionOf(right), effect: 'allow' };
      applyChange(services, null, { table: 'permission_overrides', id: idOf(right), row });
    }
  });
};

import { accountDeletionsOf } from '../auth/deletion/accountDeletions.ts';
import { emailChangesOf } from '../auth/emailChanges.ts';
import { endOtherWays } from '../auth/keepOwnWayIn.ts';
import { factorsOf } from '../auth/secondFactors/factors.ts';
import type { Services } from '../services.ts';
import type { TeamActor } from '../team/changeMember.ts';
import { setMemberDisabled } from '../team/setMemberDisabled.ts';

/**
 * Leaves an account nothing but its address to sign in with, and opens its clinics to it. Reviewers try everything: a
 * second factor, another number, closing the clinic to a colleague, and the deletion, which would lock it for the next
 * one.
 */
export const restoreAccount = (
  services: Services,
  { userId, email }: { userId: string; email: string },
  actor: TeamActor,
): void => {
  const { accounts, rows, store } = services;
  store.transaction(() => {
    const account = accounts.giveContact(userId, { email }, { isConfirmed: true });
    if (account.phone) accounts.removeContact(userId, 'phone');
    endOtherWays(services, account, email);
    const factors = factorsOf(store);
    for (const { id } of factors.list(userId)) factors.remove(id);
    emailChangesOf(store).remove(userId);
    accountDeletionsOf(store).cancel(userId);
    for (const membership of rows.find('user_organization_associations', { user_id: userId })) {
      setMemberDisabled(services, actor, membership, false);
    }
  });
};

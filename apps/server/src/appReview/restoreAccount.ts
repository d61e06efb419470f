import { accountDeletionsOf } from '../auth/deletion/accountDeletions.ts';
import { emailChangesOf } from '../auth/emailChanges.ts';
import { endOtherWays } from '../auth/keepOwnWayIn.ts';
import { factorsOf } from '../auth/secondFactors/factors.ts';
import type { Services } from '../services.ts';

/**
 * Leaves an account nothing but its address to sign in with. Reviewers try everything: a second factor, another number,
 * and the deletion, which would lock the clinics for the next one.
 */
export const restoreAccount = (services: Services, { userId, email }: { userId: string; email: string }): void => {
  const { accounts, store } = services;
  store.transaction(() => {
    const account = accounts.giveContact(userId, { email }, { isConfirmed: true });
    if (account.phone) accounts.removeContact(userId, 'phone');
    endOtherWays(services, account, email);
    const factors = factorsOf(store);
    for (const { id } of factors.list(userId)) factors.remove(id);
    emailChangesOf(store).remove(userId);
    accountDeletionsOf(store).cancel(userId);
  });
};

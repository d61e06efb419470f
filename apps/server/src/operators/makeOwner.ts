import { foldEmail } from '@quorvelane/domain/foldEmail';
import { factorsOf } from '../auth/secondFactors/factors.ts';
import type { Store } from '../store/store.ts';
import { platformGrantsOf } from './platformGrants.ts';
import { platformHistoryOf } from './platformHistory.ts';

/** Makes an account an owner of the platform. Says whether it has a second factor, without which no console opens. */
export const makeOwner = (store: Store, email: string): { hasFactor: boolean } => {
  const userId = store.sqlite
    .prepare<[string], string>('select id from accounts where email = ?')
    .pluck()
    .get(foldEmail(email));
  if (!userId) throw new Error(`Nobody has an account with ${email}.`);
  store.transaction(() => {
    platformGrantsOf(store).addRole(userId, 'superadmin_owner');
    const event = {
      action: 'npm run operator',
      target: userId,
      reason: null,
      details: { roles: ['superadmin_owner'] },
    };
    platformHistoryOf(store).note({ actor_id: 'command line', ...event });
  });
  const factors = factorsOf(store).list(userId);
  return { hasFactor: factors.some(({ status }) => status === 'verified') };
};

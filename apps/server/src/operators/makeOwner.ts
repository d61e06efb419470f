import { factorsOf } from '../auth/secondFactors/factors.ts';
import type { Store } from '../store/store.ts';
import { accountNamed } from './accountCommand.ts';
import { platformGrantsOf } from './platformGrants.ts';
import { platformHistoryOf } from './platformHistory.ts';

/** Makes an account an owner of the platform. Says whether it has a second factor, without which no console opens. */
export const makeOwner = (store: Store, name: string): { hasFactor: boolean } => {
  const userId = accountNamed(store, name);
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

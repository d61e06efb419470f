import { randomUUID } from 'node:crypto';
import type { Services } from '../services.ts';
import { applyChange } from '../sync/applyChange.ts';

/** From now on no device of the user leads them to the first steps. */
export const completeOnboarding = (services: Pick<Services, 'rows' | 'store'>, userId: string): void => {
  const [preferences] = services.rows.find('user_preferences', { user_id: userId });
  if (preferences?.onboarding_completed) return;
  const now = new Date().toISOString();
  applyChange(services, null, {
    table: 'user_preferences',
    id: preferences?.id ?? randomUUID(),
    row: { user_id: userId, created_at: now, ...preferences, onboarding_completed: 1, updated_at: now },
  });
};

/**
 * People who worked in a clinic before there were first steps have no use for them. Runs once for each database, in a
 * transaction.
 */
export const completeEarlierMembers = (store: Services['store'], rows: Services['rows']): void => {
  if (!store.replace('first_steps', 'known')) return;
  const members = new Set(rows.find('user_organization_associations', {}).map(({ user_id }) => user_id));
  for (const userId of members) if (userId) completeOnboarding({ store, rows }, userId);
};

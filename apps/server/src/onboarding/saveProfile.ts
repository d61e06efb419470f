import { randomUUID } from 'node:crypto';
import type { StoredRow } from '@quorvelane/domain/tables';
import type { Services } from '../services.ts';
import { applyChange } from '../sync/applyChange.ts';

/** Changes what a user says of themselves; the rest of their profile stays. */
export const saveProfile = (services: Services, userId: string, changes: Partial<StoredRow<'user_profiles'>>): void => {
  const [profile] = services.rows.find('user_profiles', { user_id: userId });
  const now = new Date().toISOString();
  applyChange(services, null, {
    table: 'user_profiles',
    id: profile?.id ?? randomUUID(),
    row: { user_id: userId, created_at: now, ...profile, ...changes, updated_at: now },
  });
};

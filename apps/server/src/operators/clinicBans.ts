import { perStore } from '../store/perStore.ts';

/** In place of a user's id: the clinic was banned for itself. */
const ITSELF = '';

/**
 * Why clinics are closed, one row a cause: the clinic itself, or a user who is banned. `organizations.banned_at`
 * follows from it, and is all that devices learn.
 */
export const clinicBansOf = perStore(({ sqlite }) => {
  const insert = sqlite.prepare('insert or ignore into clinic_bans values (?, ?, ?)');
  const remove = sqlite.prepare('delete from clinic_bans where organization_id = ?');
  const removeOfUser = sqlite
    .prepare<[string], string>('delete from clinic_bans where banned_user_id = ? returning organization_id')
    .pluck();
  const since = sqlite
    .prepare<[string], string | null>('select min(since) from clinic_bans where organization_id = ?')
    .pluck();
  return {
    /** Without a user, the clinic is banned for itself. */
    add: (organizationId: string, userId = ITSELF): void =>
      void insert.run(organizationId, userId, new Date().toISOString()),
    /** Lifts all bans of the clinic, whatever their cause. */
    lift: (organizationId: string): void => void remove.run(organizationId),
    /** Lifts the bans that this user caused, and returns their clinics. */
    liftFor: (userId: string): string[] => removeOfUser.all(userId),
    since: (organizationId: string): string | null => since.get(organizationId) ?? null,
  };
});

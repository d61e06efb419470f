import { perStore } from '../store/perStore.ts';

/**
 * Memberships that an operator ended, but whose row stays, disabled, since the clinic's treatments and payments point to
 * it. The console lists them no more.
 */
export const removedMembershipsOf = perStore(({ sqlite }) => {
  sqlite.exec('create table if not exists removed_memberships (membership_id text primary key) strict, without rowid');
  const insert = sqlite.prepare('insert or ignore into removed_memberships values (?)');
  const remove = sqlite.prepare('delete from removed_memberships where membership_id = ?');
  return {
    add: (membershipId: string): void => void insert.run(membershipId),
    /** The user is a member again, or the row is gone. */
    forget: (membershipId: string): void => void remove.run(membershipId),
  };
});

import { perStore } from '../store/perStore.ts';
import type { Membership } from './owners.ts';

/**
 * Memberships that operators removed, but that had to stay, since the clinic's records name them. To operators they are
 * gone; the clinic sees a disabled member. When it enables or disables one itself, it is an ordinary one again.
 */
export const removedMembershipsOf = perStore(({ sqlite }) => {
  const select = sqlite
    .prepare<[string], string>('select disabled_at from removed_memberships where membership_id = ?')
    .pluck();
  const insert = sqlite.prepare('insert or replace into removed_memberships values (?, ?)');

  return {
    has: ({ id, disabled_at }: Pick<Membership, 'id' | 'disabled_at'>): boolean =>
      disabled_at !== null && select.get(id) === disabled_at,
    note: (membershipId: string, disabledAt: string): void => void insert.run(membershipId, disabledAt),
  };
});

/** For the `where` of a query that names `user_organization_associations` as `member`. */
export const isNotRemoved = (member: string): string => `not exists (
  select 1 from removed_memberships
  where membership_id = ${member}.id and removed_memberships.disabled_at = ${member}.disabled_at
)`;

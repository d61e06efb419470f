import { parseRoles } from '@quorvelane/domain/permissions';
import type { StoredRow } from '@quorvelane/domain/tables';
import { accountDeletionsOf } from '../auth/deletion/accountDeletions.ts';
import type { Services } from '../services.ts';
import type { Rows } from '../store/rows.ts';

export type Membership = StoredRow<'user_organization_associations'>;

export const isOwner = ({ roles }: Membership): boolean => parseRoles(roles).includes('owner');

/** The active owners of a clinic besides this member. */
export const otherOwners = (rows: Rows, { id, organization_id }: Membership): Membership[] =>
  rows
    .find('user_organization_associations', { organization_id, disabled_at: null })
    .filter((member) => member.id !== id && isOwner(member));

/**
 * Whether no owner would stay in the clinic if it were closed to this one. Those who have their accounts deleted don't
 * stay: the clinic would go with them, perhaps within days.
 */
export const isOnlyOwner = ({ rows, store }: Pick<Services, 'rows' | 'store'>, membership: Membership): boolean =>
  isOwner(membership) &&
  otherOwners(rows, membership).every(({ user_id }) => accountDeletionsOf(store).find(user_id ?? '') !== undefined);

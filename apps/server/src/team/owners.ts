import { parseRoles } from '@quorvelane/domain/permissions';
import type { StoredRow } from '@quorvelane/domain/tables';
import type { Rows } from '../store/rows.ts';

export type Membership = StoredRow<'user_organization_associations'>;

export const isOwner = ({ roles }: Membership): boolean => parseRoles(roles).includes('owner');

/** Whether the clinic would be left without an owner if it were closed to this one. */
export const isOnlyOwner = (rows: Rows, membership: Membership): boolean => {
  const { id, organization_id } = membership;
  if (!isOwner(membership)) return false;
  const active = rows.find('user_organization_associations', { organization_id, disabled_at: null });
  return !active.some((member) => member.id !== id && isOwner(member));
};

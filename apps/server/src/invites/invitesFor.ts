import { foldEmail } from '@quorvelane/domain/foldEmail';
import type { StoredRow } from '@quorvelane/domain/tables';
import { foldPhone } from '../auth/contacts.ts';
import type { Services } from '../services.ts';

export type Invite = StoredRow<'user_organization_invites'>;

export const isOpenInvite = ({ status, expires_at }: Invite): boolean =>
  status === 'pending' && !(expires_at && Date.parse(expires_at) <= Date.now());

/** Whether the invitation goes to this address or number, given in their stored form. */
export const isSentTo = (
  { invited_email, invited_phone }: Invite,
  { email, phone }: { email?: string | null; phone?: string | null },
): boolean =>
  Boolean(
    (email && invited_email && foldEmail(invited_email) === email) ||
      (phone && invited_phone && foldPhone(invited_phone) === phone),
  );

/**
 * The open invitations to a user's address or number, the newest first. Only contacts that the user has proved to be
 * theirs count: else whoever signs up with a colleague's address would join in their place.
 */
export const invitesFor = ({ accounts, rows }: Services, userId: string): Invite[] => {
  const own = accounts.provenContactsOf(userId);
  return rows
    .find('user_organization_invites', { status: 'pending' })
    .filter((invite) => isOpenInvite(invite) && isSentTo(invite, own))
    .sort((one, other) => (other.created_at ?? '').localeCompare(one.created_at ?? ''));
};

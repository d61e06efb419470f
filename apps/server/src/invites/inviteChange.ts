import { parseInviteMetadata } from '@quorvelane/domain/teamPolicies';
import type { RowChange } from '../sync/applyChange.ts';
import type { Invite } from './invitesFor.ts';

/** A new or changed invitation, for `applyChanges`. */
export const inviteChange = (id: string, row: Omit<Partial<Invite>, 'id'>): RowChange =>
  ({
    table: 'user_organization_invites',
    id,
    row: { ...row, updated_at: new Date().toISOString() },
  }) satisfies RowChange<'user_organization_invites'> as RowChange;

export const answeredInvite = (invite: Invite, status: 'accepted' | 'rejected'): RowChange =>
  inviteChange(invite.id, { ...invite, status, status_updated_at: new Date().toISOString() });

/** Closes an invitation that nobody has answered: from then on, nobody can. */
export const closedInvite = (invite: Invite, closedReason: string): RowChange => {
  const metadata = JSON.stringify({ ...parseInviteMetadata(invite.metadata), closedReason });
  return answeredInvite({ ...invite, metadata }, 'rejected');
};

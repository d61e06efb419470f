import { randomUUID } from 'node:crypto';
import { parseRoles } from '@quorvelane/domain/permissions';
import type { StoredRow, TableName } from '@quorvelane/domain/tables';
import {
  diffFormValuesAgainstRoleDefaults,
  extractInviteFormValues,
  INVITE_SUPERSEDED_CLOSED_REASON,
  parseInviteMetadata,
} from '@quorvelane/domain/teamPolicies';
import { ApiError } from '../procedures/ApiError.ts';
import type { Services } from '../services.ts';
import { applyChanges, type RowChange } from '../sync/applyChange.ts';
import { type Invite, invitesFor } from './invitesFor.ts';

/** Makes the user a member with the roles and rights that the invitation names, or refuses with the reason. */
export const joinClinic = (services: Services, userId: string, invite: Invite): void => {
  const { rows } = services;
  const { organization_id, inviter_user_id } = invite;
  const organization = organization_id && rows.read('organizations', organization_id);
  if (!organization || organization.banned_at) throw new ApiError('NOT_FOUND');

  const membershipOf = (user_id: string | null) =>
    rows.find('user_organization_associations', { user_id, organization_id })[0];
  const known = membershipOf(userId);
  if (known)
    throw new ApiError('CONFLICT', { inviteReason: known.disabled_at ? 'membership_disabled' : 'already_member' });
  const inviter = membershipOf(inviter_user_id);
  if (!inviter || inviter.disabled_at) throw new ApiError('CONFLICT', { inviteReason: 'inviter_left' });

  const changes: RowChange[] = [];
  const write = <T extends TableName>(table: T, row: Partial<StoredRow<T>>) =>
    changes.push({ table, id: row.id ?? randomUUID(), row } as RowChange);
  const now = new Date().toISOString();
  const own = { user_id: userId, organization_id, created_at: now, updated_at: now };
  const answer = { status_updated_at: now, updated_at: now };

  write('user_organization_associations', { ...own, roles: invite.roles, joined_using_invite_id: invite.id });
  const formValues = extractInviteFormValues(invite.metadata) ?? {};
  for (const difference of diffFormValuesAgainstRoleDefaults(formValues, parseRoles(invite.roles))) {
    write('permission_overrides', { ...own, ...difference });
  }
  write('user_organization_invites', { ...invite, ...answer, status: 'accepted' });
  for (const other of invitesFor(services, userId)) {
    if (other.organization_id !== organization_id || other.id === invite.id) continue;
    const metadata = { ...parseInviteMetadata(other.metadata), closedReason: INVITE_SUPERSEDED_CLOSED_REASON };
    write('user_organization_invites', {
      ...other,
      ...answer,
      status: 'rejected',
      metadata: JSON.stringify(metadata),
    });
  }
  applyChanges(services, { userId, batchId: randomUUID() }, changes);
};

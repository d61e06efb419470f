/*
 * Turns an invitation into a membership. After the checks it gathers every row change in a list
 * and writes them as one batch, so a refusal on the way leaves nothing behind. Whether the
 * invitation is meant for this user is not asked here: the caller has to know that.
 */
import { randomUUID } from 'node:crypto';
import { parseRoles } from '@quorvelane/domain/permissions';
import { splitFullName } from '@quorvelane/domain/splitFullName';
import { GENDER_LETTERS } from '@quorvelane/domain/spokenGender';
import type { StoredRow, TableName } from '@quorvelane/domain/tables';
import {
  diffFormValuesAgainstRoleDefaults,
  extractInviteFormValues,
  INVITE_SUPERSEDED_CLOSED_REASON,
  parseInviteMetadata,
} from '@quorvelane/domain/teamPolicies';
import type { Session } from '../auth/accounts.ts';
import { keepOwnWayIn } from '../auth/keepOwnWayIn.ts';
import { memberOnboardingsOf } from '../onboarding/memberOnboardings.ts';
import { ApiError } from '../procedures/ApiError.ts';
import type { Services } from '../services.ts';
import { applyChanges, type RowChange } from '../sync/applyChange.ts';
import { answeredInvite, closedInvite } from './inviteChange.ts';
import { type Invite, invitesFor } from './invitesFor.ts';
import { lapseOf } from './lapseOf.ts';

/** Makes the user a member with the roles and rights that the invitation names, or refuses with the reason. */
export const joinClinic = (
  services: Services,
  session: Pick<Session, 'userId' | 'sessionId'>,
  invite: Invite,
): void => {
  const { rows } = services;
  const { userId } = session;
  const { organization_id } = invite;
  const organization = organization_id && rows.read('organizations', organization_id);
  // A banned clinic is answered like one that doesn't exist.
  if (!organization || organization.banned_at) throw new ApiError('NOT_FOUND');

  // A disabled membership counts too, so a new invitation cannot bring back a member who was
  // disabled.
  const [known] = rows.find('user_organization_associations', { user_id: userId, organization_id });
  if (known)
    throw new ApiError('CONFLICT', { inviteReason: known.disabled_at ? 'membership_disabled' : 'already_member' });
  const inviteReason = lapseOf(services, invite);
  if (inviteReason) throw new ApiError('CONFLICT', { inviteReason });

  const changes: RowChange[] = [];
  // Only collects the change. A row without an id gets a new one and becomes a new row; the
  // profile below brings its own id and so replaces what is stored.
  const write = <T extends TableName>(table: T, row: Partial<StoredRow<T>>) =>
    changes.push({ table, id: row.id ?? randomUUID(), row } as RowChange);
  const now = new Date().toISOString();
  const own = { user_id: userId, organization_id, created_at: now, updated_at: now };

  write('user_organization_associations', { ...own, roles: invite.roles, joined_using_invite_id: invite.id });
  // The name, gender and title of the invitation are taken over together, and only while the
  // profile has no first name: what users have entered themselves stays.
  const [profile] = rows.find('user_profiles', { user_id: userId });
  const { firstName, lastName } = splitFullName(invite.invited_name);
  // Without the invitation's name, colleagues would see somebody who has none.
  if (profile && !profile.first_name && firstName) {
    const gender = GENDER_LETTERS[invite.invited_gender ?? ''] ?? null;
    const title = invite.invited_title ?? null;
    write('user_profiles', { ...profile, first_name: firstName, last_name: lastName, gender, title, updated_at: now });
  }
  const formValues = extractInviteFormValues(invite.metadata) ?? {};
  // Each difference from the defaults of the invitation's roles becomes a row of its own.
  for (const difference of diffFormValuesAgainstRoleDefaults(formValues, parseRoles(invite.roles))) {
    write('permission_overrides', { ...own, ...difference });
  }
  // The invitation's permissions are the member's now, and fewer colleagues may read those than invitations.
  const { formValues: _, ...metadata } = parseInviteMetadata(invite.metadata);
  changes.push(answeredInvite({ ...invite, metadata: JSON.stringify(metadata) }, 'accepted'));
  // Nothing is applied yet, so the accepted invitation can still be found here as pending. Without
  // the comparison of ids it would be closed as well, and that later change would turn `accepted`
  // into `rejected`. With two open invitations from this clinic and one from another, one is
  // accepted, one closed, and the other clinic's stays open.
  for (const other of invitesFor(services, userId)) {
    if (other.organization_id !== organization_id || other.id === invite.id) continue;
    changes.push(closedInvite(other, INVITE_SUPERSEDED_CLOSED_REASON));
  }
  // Users without stored preferences count as new, like those who have not completed the first
  // steps.
  const [preferences] = rows.find('user_preferences', { user_id: userId });
  // Membership, session and first steps are written together: if one fails, the user has not
  // joined and can try again.
  services.store.transaction(() => {
    applyChanges(services, { userId, batchId: randomUUID() }, changes);
    keepOwnWayIn(services, session);
    // People who already work elsewhere need no first steps.
    if (!preferences?.onboarding_completed)
      memberOnboardingsOf(services.store).begin({ organization_id, user_id: userId });
  });
};

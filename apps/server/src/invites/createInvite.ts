/*
 * Checks that the sender may grant the role and its permissions, then does the rest in one
 * transaction: it settles the contacts, closes the invitations that the new one replaces, stores
 * the new row and notes who set its parts. If a step throws, neither the closings nor the new
 * invitation remain.
 */
import { randomUUID } from 'node:crypto';
import { DAY_MS } from '@quorvelane/domain/durations';
import type { Enum } from '@quorvelane/domain/enums';
import type { MemberRole } from '@quorvelane/domain/permissions';
import type { SpokenGender } from '@quorvelane/domain/spokenGender';
import {
  INVITE_EXPIRED_CLOSED_REASON,
  mayGrantInviteRoles,
  type PermissionFormValues,
} from '@quorvelane/domain/teamPolicies';
import { ApiError } from '../procedures/ApiError.ts';
import type { MemberRights } from '../rights/rightsOf.ts';
import type { Services } from '../services.ts';
import { applyChanges } from '../sync/applyChange.ts';
import { demandReachable } from './demandReachable.ts';
import { closedInvite, inviteChange } from './inviteChange.ts';
import { inviteSettersOf } from './inviteSetters.ts';
import type { Invite } from './invitesFor.ts';
import { makeInviteCode } from './makeInviteCode.ts';
import { inviteContext } from './mayGrant.ts';
import { readInviteContacts } from './readInviteContacts.ts';
import { refuseBadPermissions } from './refuseBadPermissions.ts';

const INVITE_LIFETIME_MS = 30 * DAY_MS;

export type NewInvite = {
  role: MemberRole;
  metadata: { formValues: PermissionFormValues } | null;
  name: string | null;
  title: Enum<'user_title'> | null;
  gender: SpokenGender | null;
  /**
   * `known` can come with neither an email nor a phone as far as the type goes; `createInvite`
   * refuses that itself.
   */
  contact: { kind: 'code' } | { kind: 'known'; email?: string; phone?: string };
};

/** Invites somebody by their address or number, or by a code; returns the invitation's id. */
export const createInvite = (services: Services, sender: MemberRights, invitee: NewInvite): string => {
  const { organizationId, userId } = sender;
  const { role, metadata, contact } = invitee;
  const context = inviteContext(sender, [role]);
  // Nobody can be invited as an owner, whatever the sender's own rights are.
  if (role === 'owner' || !mayGrantInviteRoles(context)) throw new ApiError('FORBIDDEN');
  refuseBadPermissions(context, metadata?.formValues ?? null);

  return services.store.transaction(() => {
    const { contacts, replaced } = readInviteContacts(
      services,
      organizationId,
      contact.kind === 'known' ? contact : {},
    );
    // Looks at the contacts as they were read, not as they were sent. An invitation by code passes
    // without any, since the code is its way in.
    if (contact.kind === 'known' && !contacts.invited_email && !contacts.invited_phone) {
      throw new ApiError('BAD_REQUEST', { inviteReason: 'missing_contact' });
    }
    demandReachable(services, contacts);
    const id = randomUUID();
    // For a known contact the spread of `false` adds nothing, so the row gets no code. An empty
    // name is stored as null. The ISO form of `created_at` matters: `invitesFor` sorts these texts
    // to put the newest first.
    const row = {
      organization_id: organizationId,
      inviter_user_id: userId,
      invited_name: invitee.name || null,
      invited_title: invitee.title,
      invited_gender: invitee.gender,
      ...contacts,
      ...(contact.kind === 'code' && makeInviteCode(services)),
      roles: JSON.stringify([role]),
      status: 'pending',
      expires_at: new Date(Date.now() + INVITE_LIFETIME_MS).toISOString(),
      metadata: metadata && JSON.stringify(metadata),
      created_at: new Date().toISOString(),
    } as const;
    // The closings and the new row share one batch id.
    applyChanges(services, { userId, batchId: randomUUID() }, [
      ...replaced.map((invite) => closedInvite(invite, INVITE_EXPIRED_CLOSED_REASON)),
      inviteChange(id, row),
    ]);

    // Must follow `applyChanges`, since it reads the stored row with its id, contacts and code.
    // Without this note, `invitesOf` would not name the invitation for its sender.
    inviteSettersOf(services.store).noteSender(services.rows.read('user_organization_invites', id) as Invite);
    return id;
  });
};

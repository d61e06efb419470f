import type { Services } from '../services.ts';
import { type Actor, applyChanges, type RowChange } from '../sync/applyChange.ts';
import { closedInvite, inviteChange } from './inviteChange.ts';
import { inviteSettersOf } from './inviteSetters.ts';
import { type Invite, isOpenInvite } from './invitesFor.ts';
import { authorizerOf, lapseOf } from './lapseOf.ts';
import { revokeExcessAccess } from './revokeExcessAccess.ts';

type Stored = Pick<Services, 'store' | 'rows'>;
type Member = { organizationId: string; userId: string };

const openInvitesOf = ({ rows }: Stored, organizationId: string) =>
  rows.find('user_organization_invites', { organization_id: organizationId, status: 'pending' }).filter(isOpenInvite);

const isFrom = (services: Stored, invite: Invite, userId: string) =>
  invite.inviter_user_id === userId || authorizerOf(services, invite) === userId;

/** How many invitations would be closed if the member were disabled. */
export const countInvitesFrom = (services: Stored, { organizationId, userId }: Member): number =>
  openInvitesOf(services, organizationId).filter((invite) => isFrom(services, invite, userId)).length;

/**
 * Closes invitations that a member sent, or whose permissions they set, if the member could no longer make them. In
 * those of others, it takes back addresses that the member entered and codes that they know. To be called at the end of
 * the transaction that takes rights from the member.
 */
export const closeLapsedInvites = (services: Stored, actor: Actor | null, { organizationId, userId }: Member): void => {
  const touched = new Set(inviteSettersOf(services.store).invitesOf(userId));
  const changes = openInvitesOf(services, organizationId).flatMap((invite): RowChange[] => {
    const closedReason = isFrom(services, invite, userId) && lapseOf(services, invite);
    if (closedReason) return [closedInvite(invite, closedReason)];
    const dropped = touched.has(invite.id) ? revokeExcessAccess(services, invite).changes : {};
    if (Object.keys(dropped).length === 0) return [];
    return [inviteChange(invite.id, { ...invite, ...dropped })];
  });
  applyChanges(services, actor, changes);
};

import {
  INVITE_AUTHORIZER_LEFT_CLOSED_REASON,
  INVITE_INVITER_LEFT_CLOSED_REASON,
} from '@quorvelane/domain/teamPolicies';
import type { Services } from '../services.ts';
import { inviteSettersOf } from './inviteSetters.ts';
import type { Invite } from './invitesFor.ts';
import { mayGrant } from './mayGrant.ts';

/** Who set the invitation's permissions: its sender, unless somebody else changed them. */
export const authorizerOf = ({ store }: Pick<Services, 'store'>, { id, inviter_user_id }: Invite): string | null =>
  inviteSettersOf(store).of(id, 'permissions')[0] ?? inviter_user_id;

/**
 * Why nobody can join by the invitation any more: who sent it, or who set its permissions, could not do so today. Else
 * a right that was taken from a member would come back with the next person they invited.
 */
export const lapseOf = (services: Pick<Services, 'store' | 'rows'>, invite: Invite) => {
  const { inviter_user_id } = invite;
  if (!mayGrant(services, inviter_user_id, invite, {})) return INVITE_INVITER_LEFT_CLOSED_REASON;
  const authorizer = authorizerOf(services, invite);
  if (mayGrant(services, authorizer, invite)) return undefined;
  return authorizer === inviter_user_id ? INVITE_INVITER_LEFT_CLOSED_REASON : INVITE_AUTHORIZER_LEFT_CLOSED_REASON;
};

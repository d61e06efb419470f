/*
 * Looks up invitations within one clinic, either leaving it to the caller what a missing one means
 * or refusing all that are no longer open.
 */
import { ApiError } from '../procedures/ApiError.ts';
import type { Services } from '../services.ts';
import { type Invite, isOpenInvite } from './invitesFor.ts';

/**
 * Another clinic's invitation gives undefined, just like an unknown id, so the caller cannot tell
 * the two apart.
 */
export const findInvite = ({ rows }: Services, organizationId: string, inviteId: string): Invite | undefined => {
  const invite = rows.read('user_organization_invites', inviteId);
  return invite?.organization_id === organizationId ? invite : undefined;
};

/** An invitation that can still be changed; refuses any other with the reason. */
export const findOpenInvite = (services: Services, organizationId: string, inviteId: string): Invite => {
  const invite = findInvite(services, organizationId, inviteId);
  if (!invite) throw new ApiError('NOT_FOUND');
  // Asked before the date, so that an invitation both answered and past its date is reported as
  // answered. After this line, `isOpenInvite` can fail only because of the date.
  if (invite.status !== 'pending') throw new ApiError('BAD_REQUEST', { inviteReason: 'answered' });
  if (!isOpenInvite(invite)) throw new ApiError('BAD_REQUEST', { inviteReason: 'expired' });
  return invite;
};

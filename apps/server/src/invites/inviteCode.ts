import { randomUUID } from 'node:crypto';
import { HOUR_MS } from '@quorvelane/domain/durations';
import { INVITE_AWAITING_CODE_KEY, parseInviteMetadata } from '@quorvelane/domain/teamPolicies';
import { makePace } from '../limits/makePace.ts';
import { ApiError } from '../procedures/ApiError.ts';
import type { MemberRights } from '../rights/rightsOf.ts';
import type { Services } from '../services.ts';
import { perStore } from '../store/perStore.ts';
import { applyChanges } from '../sync/applyChange.ts';
import { findInvite, findOpenInvite } from './findOpenInvite.ts';
import { inviteChange } from './inviteChange.ts';
import { inviteSettersOf } from './inviteSetters.ts';
import { makeInviteCode } from './makeInviteCode.ts';
import { mayGrant } from './mayGrant.ts';

/** A code is valid for hours, so nobody needs more renewals. */
const RENEWALS = 10;
const ANOTHER_RENEWAL_MS = HOUR_MS / RENEWALS;

const renewalsOf = perStore(() => makePace('new codes of an invitation', RENEWALS, ANOTHER_RENEWAL_MS));

type InviteCode = { code: string; codeExpiresAt: string };

/**
 * The code, for members who could make the invitation themselves: with it anybody gets the invitation's permissions.
 * Once that has been answered, there is no code any more.
 */
export const readInviteCode = (
  services: Services,
  { organizationId, userId }: MemberRights,
  inviteId: string,
): InviteCode | { code: null; codeExpiresAt: null } => {
  const invite = findInvite(services, organizationId, inviteId);
  if (!invite) throw new ApiError('NOT_FOUND');
  if (!mayGrant(services, userId, invite)) throw new ApiError('FORBIDDEN');
  const { status, code, code_expires_at } = invite;
  if (status !== 'pending' || !code || !code_expires_at) return { code: null, codeExpiresAt: null };
  inviteSettersOf(services.store).add(inviteId, 'code', userId);
  return { code, codeExpiresAt: code_expires_at };
};

/** Replaces the invitation's code by a new one. */
export const renewInviteCode = (
  services: Services,
  { organizationId, userId }: MemberRights,
  inviteId: string,
): InviteCode =>
  services.store.transaction(() => {
    const invite = findOpenInvite(services, organizationId, inviteId);
    if (!mayGrant(services, userId, invite)) throw new ApiError('FORBIDDEN');
    // An invitation to an address needs no code, which would only be a second way in.
    if (invite.invited_email || invite.invited_phone) throw new ApiError('BAD_REQUEST');
    const retryAfterSeconds = renewalsOf(services.store).take(inviteId);
    if (retryAfterSeconds > 0) throw new ApiError('TOO_MANY_REQUESTS', { retryAfterSeconds });

    const made = makeInviteCode(services);
    const { [INVITE_AWAITING_CODE_KEY]: _, ...metadata } = parseInviteMetadata(invite.metadata);
    applyChanges(services, { userId, batchId: randomUUID() }, [
      inviteChange(inviteId, { ...invite, ...made, metadata: JSON.stringify(metadata) }),
    ]);
    inviteSettersOf(services.store).set(inviteId, 'code', userId);
    return { code: made.code, codeExpiresAt: made.code_expires_at };
  });

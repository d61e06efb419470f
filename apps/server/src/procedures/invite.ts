/*
 * Lets a signed-in person see the invitations sent to their proven contacts, accept or reject
 * them, or join a clinic by a code. Both ways in end in `joinClinic`, and both accept a repeated
 * call whose first answer got lost, by looking for an active membership that names the invitation.
 * Tries of codes are limited for each account and, after its first few, for its network; a code
 * that is found gives its try back.
 */
import { randomUUID } from 'node:crypto';
import { DAY_MS, MINUTE_MS } from '@quorvelane/domain/durations';
import { parseRoles } from '@quorvelane/domain/permissions';
import { normalizeInviteCodeInput } from '@quorvelane/domain/teamPolicies';
import { z } from 'zod';
import { userName } from '../audit/relatedNames.ts';
import { answeredInvite } from '../invites/inviteChange.ts';
import { type Invite, invitesFor, isOpenInvite, isSentTo } from '../invites/invitesFor.ts';
import { joinClinic } from '../invites/joinClinic.ts';
import { makePace } from '../limits/makePace.ts';
import { networkOf } from '../limits/networkOf.ts';
import { type Counts, giveBackEach, takeEach } from '../limits/takeEach.ts';
import type { Services } from '../services.ts';
import { perStore } from '../store/perStore.ts';
import { applyChanges } from '../sync/applyChange.ts';
import { ApiError } from './ApiError.ts';
import { router, signedIn } from './base.ts';

const CODE_TRIES = 10;
/**
 * 15 minutes / 10 tries = one more try every 90 seconds.
 */
const ANOTHER_CODE_TRY_MS = (15 * MINUTE_MS) / CODE_TRIES;

/** Anybody can open hundreds of accounts, and guess with each. */
const CODE_TRIES_OF_NETWORK = 60;
/**
 * Half a minute for each further try, or 120 an hour for a whole network.
 */
const ANOTHER_CODE_TRY_OF_NETWORK_MS = MINUTE_MS / 2;
/** Whoever mistypes a code must still get in behind the address of somebody who guesses without a pause. */
const FIRST_CODE_TRIES = 3;
/** So long an account's first wrong codes are remembered. */
const FIRST_TRIES_MS = 30 * DAY_MS;

/**
 * Kept per store, so that servers with different stores in one process don't share their counts.
 */
const codeTriesOf = perStore(() => ({
  ofAccount: makePace('codes of invitations that one account tries', CODE_TRIES, ANOTHER_CODE_TRY_MS),
  ofNetwork: makePace('codes of invitations, one network', CODE_TRIES_OF_NETWORK, ANOTHER_CODE_TRY_OF_NETWORK_MS, {
    isKeyTold: true,
  }),
  first: makePace('first codes of invitations', FIRST_CODE_TRIES, FIRST_TRIES_MS),
}));

/** An account's first tries don't depend on its network: whoever guesses there must not keep colleagues out. */
const countsFor = ({ store }: Services, userId: string, address: string): Counts => {
  const { ofAccount, ofNetwork, first } = codeTriesOf(store);
  // The account's pace is counted in either case. While `first` has tries left it stands in for
  // the network's pace; once it asks for a wait, the network's takes over.
  return [[ofAccount, userId], first.waitOf(userId) ? [ofNetwork, networkOf(address)] : [first, userId]];
};

/**
 * A disabled membership doesn't count, so a former member goes on to `joinClinic` and is refused
 * there.
 */
const activeMembership = ({ rows }: Services, user_id: string, { organization_id }: Invite) =>
  rows.find('user_organization_associations', { user_id, organization_id, disabled_at: null })[0];

const hasJoinedBy = ({ rows }: Services, user_id: string, joined_using_invite_id: string): boolean =>
  rows.find('user_organization_associations', { user_id, joined_using_invite_id, disabled_at: null }).length > 0;

/** The invitation of a code, also of one by which the user has joined: the first answer may have been lost. */
const findByCode = (services: Services, userId: string, code: string | null): Invite => {
  const invites = code ? services.rows.find('user_organization_invites', { code }) : [];
  const open = invites.find((invite) => isOpenInvite(invite) && Date.parse(invite.code_expires_at ?? '') > Date.now());
  // Just a membership through this very invitation counts; to others a used code looks like an
  // unknown one.
  const used = invites.find(({ id }) => hasJoinedBy(services, userId, id));
  const invite = open ?? used;
  if (!invite) throw new ApiError('NOT_FOUND');
  return invite;
};

type Answer = { inviteId: string; action: 'accept' | 'reject' };

/** Whether the invitation was answered so before: the answer to that call may have been lost on its way. */
const isAnswered = (services: Services, userId: string, { inviteId, action }: Answer): boolean => {
  // Acceptance is read from the membership and not from the invitation's status, so somebody who
  // has left since can't repeat it.
  if (action === 'accept') return hasJoinedBy(services, userId, inviteId);
  const invite = services.rows.read('user_organization_invites', inviteId);
  // The status alone would confirm the rejection to anybody who knows the id.
  return invite?.status === 'rejected' && isSentTo(invite, services.accounts.provenContactsOf(userId));
};

/** Invitations as the invited person sees them. */
export const inviteRouter = router({
  listForMe: signedIn.query(({ ctx }) => {
    const { services, session } = ctx;
    const { rows } = services;
    return invitesFor(services, session.userId)
      .filter((invite) => !activeMembership(services, session.userId, invite))
      .map(({ id, organization_id, roles, inviter_user_id }) => ({
        id,
        organization_id,
        organization_name: (organization_id && rows.read('organizations', organization_id)?.name) || null,
        roles: parseRoles(roles),
        inviter_name: userName(rows, inviter_user_id),
      }));
  }),

  respond: signedIn
    .input(z.object({ inviteId: z.string(), action: z.enum(['accept', 'reject']) }))
    .mutation(({ ctx, input }) => {
      const { services, session } = ctx;
      // Has to come before the search: an invitation that was answered is no longer among those
      // found, and a repeated call would end in NOT_FOUND.
      if (isAnswered(services, session.userId, input)) return;
      // Searched among the user's own invitations, so that an id from somebody else is as good as
      // unknown.
      const invite = invitesFor(services, session.userId).find(({ id }) => id === input.inviteId);
      if (!invite) throw new ApiError('NOT_FOUND');
      if (input.action === 'accept') joinClinic(services, session, invite);
      else
        applyChanges(services, { userId: session.userId, batchId: randomUUID() }, [answeredInvite(invite, 'rejected')]);
    }),

  redeemCode: signedIn.input(z.object({ code: z.string() })).mutation(({ ctx, input }) => {
    const { services, session } = ctx;
    const { userId } = session;
    // Determined once and used for both taking and giving back. Asked again after the third first
    // try, `countsFor` would name the network, and the try would be returned to the wrong pace.
    const tries = countsFor(services, userId, ctx.address);
    // Taken before the code is looked up, so a wrong code, which throws below, stays counted.
    const retryAfterSeconds = takeEach(tries);
    if (retryAfterSeconds > 0) throw new ApiError('TOO_MANY_REQUESTS', { retryAfterSeconds });
    const invite = findByCode(services, userId, normalizeInviteCodeInput(input.code));
    giveBackEach(tries);
    // Looks for a membership in the clinic by whatever invitation. A member who sends another open
    // code of the clinic gets the same success, and that code stays unused.
    const alreadyMember = activeMembership(services, userId, invite) !== undefined;
    if (!alreadyMember) joinClinic(services, session, invite);
    const organizationId = invite.organization_id as string;
    const organizationName = services.rows.read('organizations', organizationId)?.name ?? null;
    return { organizationId, organizationName, alreadyMember };
  }),
});

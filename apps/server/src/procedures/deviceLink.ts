/*
 * Signs in a device without a session with the help of one that has it. Either the new device
 * opens a request and the signed-in one inspects its code, or the signed-in one opens an invite
 * that the new one scans; both end in `approve`, after which `poll` hands the new device a
 * credential. The new device proves itself by a secret whose hash the request keeps, the other by
 * the account of its session. All state is in the stored request, and `poll` and `watch` wait for
 * its version to rise.
 */
import { MINUTE_MS } from '@quorvelane/domain/durations';
import { z } from 'zod';
import { sameText } from '../auth/sameText.ts';
import {
  hashOf,
  type LinkRequest,
  type LinkRequester,
  linkRequestsOf,
  ROTATE_EVERY_MS,
} from '../deviceLinks/linkRequests.ts';
import { makePace } from '../limits/makePace.ts';
import { networkOf } from '../limits/networkOf.ts';
import { makeOpenLimit } from '../limits/openLimit.ts';
import type { Services } from '../services.ts';
import { ApiError } from './ApiError.ts';
import { type Context, open, router, signedIn } from './base.ts';

/** Long polling: a waiting device gets a change at once, and asks again after this time. */
const HOLD_MS = 25_000;
const REQUESTS_PER_USER = 60;
/** Thousands may share the address of a phone network. */
const REQUESTS_PER_NETWORK = 1000;

/**
 * Bounds what callers without a session can have hashed and looked up. It serves for ids as well.
 */
const secret = z.string().max(128);
/**
 * Lower case only, as `hashOf` writes it: the two are compared as text, so upper case would not
 * match.
 */
const claimHash = z.string().regex(/^[0-9a-f]{64}$/);
const claimed = z.object({ id: secret, claimSecret: secret });
const scanned = z.object({ id: secret, qrSecret: secret });

/** Long polls per request: two devices wait for each, and some polls may be left from lost connections. */
const polls = makeOpenLimit('devices that wait for one QR code', 10);
/**
 * The limit per request is not enough: a network may open many requests, each with ten polls of
 * its own.
 */
const pollsOfNetworks = makeOpenLimit('devices that wait for a QR code, one network', 1000);
/**
 * The interval comes to 600,000 / 60 = 10,000 ms for an account, and to 600 ms for a network
 * below.
 */
const ofUsers = makePace('QR codes, one account', REQUESTS_PER_USER, (10 * MINUTE_MS) / REQUESTS_PER_USER);
const ofNetworks = makePace('QR codes, one network', REQUESTS_PER_NETWORK, (10 * MINUTE_MS) / REQUESTS_PER_NETWORK, {
  isKeyTold: true,
});
/**
 * `take` gives the seconds to wait, or something falsy if the call may go on. The seconds reach
 * the caller in the error's data.
 */
const limit = (openings: typeof ofUsers, key: string) => {
  const retryAfterSeconds = openings.take(key);
  if (retryAfterSeconds) throw new ApiError('TOO_MANY_REQUESTS', { retryAfterSeconds });
};

const describe = ({ client, address }: Context): LinkRequester => {
  // The device describes itself here, and any part may be missing. An empty `marketingName` also
  // gives way to `model`, hence `||`.
  const { kind = 'unknown', marketingName, model, client: name = 'Unknown', os = 'Unknown' } = client.device ?? {};
  return { device: { kind, model: marketingName || model }, client: { name }, os: { name: os }, address };
};

const codeOf = ({ request, qrSecret }: { request: LinkRequest; qrSecret: string }) => ({
  id: request.id,
  qrSecret,
  expiresAt: new Date(request.until).toISOString(),
  rotateEveryMs: ROTATE_EVERY_MS,
  rotationsLeft: request.rotationsLeft,
});

/** The request of the device that wants to be signed in, which proves itself by its claim. */
const claimedRequest = ({ store }: Services, { id, claimSecret }: z.infer<typeof claimed>): LinkRequest => {
  const request = linkRequestsOf(store).find(id);
  // An invite that nobody has scanned has no `claimHash` and can't be claimed. An unknown id, a
  // missing claim and a wrong secret all give the same answer, so it doesn't tell which ids exist.
  if (!request?.claimHash || !sameText(request.claimHash, hashOf(claimSecret))) throw new ApiError('NOT_FOUND');
  return request;
};

/** The request that this account has a part in: its id alone proves nothing. */
const ownRequest = ({ store }: Services, id: string, userId: string): LinkRequest => {
  const request = linkRequestsOf(store).find(id);
  // An invite has its account from the start, a new device's request only once it is scanned.
  // Until then nobody can approve it, even with the right id.
  if (!request || request.accountId !== userId) throw new ApiError('NOT_FOUND');
  return request;
};

const readScanned = ({ store }: Services, kind: LinkRequest['kind'], { id, qrSecret }: z.infer<typeof scanned>) => {
  const links = linkRequestsOf(store);
  const request = links.find(id);
  // A code of the other kind counts as unknown, so an invite can't be inspected and a new device's
  // code can't be joined.
  const known = request?.kind === kind ? links.knowsSecret(request, qrSecret) : 'no';
  if (!request || known === 'no') throw new ApiError('NOT_FOUND');
  // Only whoever knows a secret of the request learns that it is too late.
  if (known === 'late' || request.state === 'expired') throw new ApiError('TIMEOUT');
  return request;
};

type Poll = { ctx: Context; signal?: AbortSignal; sinceVersion: number };

/**
 * Returns the request once its version is above `sinceVersion`. With 2 seen and 2 stored it waits,
 * and an approval that makes it 3 ends the wait. If time runs out, the caller leaves or a limit
 * ends the poll, the request is returned unchanged: the caller must compare versions and not take
 * an answer for a change.
 */
const whenChanged = async (read: () => LinkRequest, { ctx, signal, sinceVersion }: Poll): Promise<LinkRequest> => {
  // `read` throws for those who have no claim to the request, so they don't take up a place among
  // the polls.
  let request = read();
  if (request.version > sinceVersion) return request;
  const cutOff = new AbortController();
  // Handed to both limits, which can end a wait by it. The poll then gets a normal answer instead
  // of an error.
  const end = () => cutOff.abort();
  const leave = [polls.enter(request.id, end), pollsOfNetworks.enter(networkOf(ctx.address), end)];
  const over = AbortSignal.any([cutOff.signal, AbortSignal.timeout(HOLD_MS), ...(signal ? [signal] : [])]);
  try {
    while (request.version <= sinceVersion && !over.aborted) {
      await linkRequestsOf(ctx.services.store).untilChanged(request, over);
      // Reading anew also repeats the check of the claim or the account, so a poll can't outlast
      // the caller's part in the request.
      request = read();
    }
    return request;
  } finally {
    // Gives back both places also when `read` throws; otherwise they would stay taken.
    for (const leaveOne of leave) leaveOne();
  }
};

/**
 * What the new device may know. The number is told only while it is to be compared, and a
 * credential is made only after approval.
 */
const forRequester = ({ store }: Services, request: LinkRequest) => ({
  id: request.id,
  version: request.version,
  state: request.state,
  matchCode: request.state === 'scanned' ? request.match?.code : undefined,
  credential:
    request.state === 'ready'
      ? { method: 'magiclink' as const, tokenHash: linkRequestsOf(store).makeCredential(request) }
      : undefined,
  // Never set here: only a server that captures codes sent by another service (`armOtpCapture`) can fail.
  failureReason: undefined as string | undefined,
});

/**
 * What the approving device may know. It gets the choices but not which of them is right: its user
 * has to read that from the other screen. The requester's address is left out too, and only
 * whether both share a network is told.
 */
const forApprover = ({ version, state, requester, match }: LinkRequest, address: string) => {
  const { address: from, ...device } = requester ?? { address: undefined };
  return {
    version,
    state,
    requester: 'device' in device ? device : undefined,
    sameNetwork: from === undefined ? undefined : networkOf(from) === networkOf(address),
    matchChoices: state === 'scanned' ? match?.choices : undefined,
    failureReason: undefined as string | undefined,
  };
};

/** Signing in on one device with the help of another. */
export const deviceLinkRouter = router({
  createRequest: open.input(z.object({ claimHash })).mutation(({ ctx, input }) => {
    limit(ofNetworks, networkOf(ctx.address));
    return codeOf(linkRequestsOf(ctx.services.store).openRequest(input.claimHash, describe(ctx)));
  }),

  rotateRequestCode: open.input(claimed).mutation(({ ctx, input }) => {
    const request = claimedRequest(ctx.services, input);
    // Once scanned, a request belongs to an account and its code is not replaced any more.
    if (request.state !== 'pending' || request.rotationsLeft < 1) throw new ApiError('CONFLICT');
    return codeOf(linkRequestsOf(ctx.services.store).rotate(request));
  }),

  scanInvite: open.input(scanned.extend({ claimHash })).mutation(({ ctx, input }) => {
    // Taken before the secret is checked, so that wrong guesses count as well.
    limit(ofNetworks, networkOf(ctx.address));
    const request = readScanned(ctx.services, 'signed_in_device', input);
    if (request.state !== 'pending') throw new ApiError('CONFLICT');
    // From here on the request holds the claim of this device, which can then `poll` with its
    // secret.
    const joined = linkRequestsOf(ctx.services.store).join(request, input.claimHash, describe(ctx));
    return forRequester(ctx.services, joined);
  }),

  poll: open.input(claimed.extend({ sinceVersion: z.number() })).query(async ({ ctx, input, signal }) => {
    const request = await whenChanged(() => claimedRequest(ctx.services, input), {
      ctx,
      signal,
      sinceVersion: input.sinceVersion,
    });
    return forRequester(ctx.services, request);
  }),

  /** For accounts that a server can open only by a code to their phone; this one opens every account itself. */
  armOtpCapture: open.input(claimed).mutation(({ ctx, input }): { phone: string } => {
    // Without a valid claim the answer is NOT_FOUND, as for the other calls.
    claimedRequest(ctx.services, input);
    throw new ApiError('CONFLICT');
  }),

  /** The credential was spent by then: nothing is left to do. */
  complete: open.input(claimed).mutation(({ ctx, input }) => void claimedRequest(ctx.services, input)),

  cancelRequest: open.input(claimed).mutation(({ ctx, input }) => {
    const request = claimedRequest(ctx.services, input);
    // An approved or ended request is left as it is, without an error, so a repeated cancel does
    // nothing.
    if (request.state === 'pending' || request.state === 'scanned') {
      linkRequestsOf(ctx.services.store).end(request, 'cancelled');
    }
  }),

  createInvite: signedIn.mutation(({ ctx }) => {
    // `inspect` draws on the same pace: an account has 60 for both together.
    limit(ofUsers, ctx.session.userId);
    return codeOf(linkRequestsOf(ctx.services.store).openInvite(ctx.session.userId));
  }),

  inspect: signedIn.input(scanned).mutation(({ ctx, input }) => {
    limit(ofUsers, ctx.session.userId);
    const request = readScanned(ctx.services, 'new_device', input);
    // The same account may inspect again, for instance when the first answer was lost. It gets the
    // present state without a second scan.
    const isOwn = request.state === 'scanned' && request.accountId === ctx.session.userId;
    if (request.state !== 'pending' && !isOwn) throw new ApiError('CONFLICT');
    const seen = isOwn ? request : linkRequestsOf(ctx.services.store).scan(request, ctx.session.userId);
    return forApprover(seen, ctx.address);
  }),

  approve: signedIn
    .input(z.object({ id: secret, matchCode: z.string().max(10).optional() }))
    .mutation(({ ctx, input }) => {
      const links = linkRequestsOf(ctx.services.store);
      const request = ownRequest(ctx.services, input.id, ctx.session.userId);
      // Asked before the general check, so that the user learns that time ran out and not just
      // that the state is wrong.
      if (request.state === 'expired') throw new ApiError('TIMEOUT');
      if (request.state !== 'scanned') throw new ApiError('CONFLICT');
      // A missing number counts as a wrong one. Requests without `match` need none, since the
      // approver has scanned the code itself.
      if (request.match && request.match.code !== input.matchCode) {
        // Ended before the refusal is thrown: there is one attempt, or the choices could be tried
        // one by one.
        links.end(request, 'rejected');
        throw new ApiError('UNPROCESSABLE_CONTENT');
      }
      const { amr, sessionId } = ctx.session;
      links.approve(request, {
        openedBy: ctx.services.accounts.openerOf(sessionId),
        method: amr.some(({ method }) => method === 'password') ? 'password' : 'otp',
      });
    }),

  /** Also takes back an invitation. */
  reject: signedIn.input(z.object({ id: secret })).mutation(({ ctx, input }) => {
    // Works on a pending invite too, as that has its account already. A new device's request can
    // be rejected only by the account that scanned it.
    const request = ownRequest(ctx.services, input.id, ctx.session.userId);
    if (request.state === 'pending' || request.state === 'scanned') {
      linkRequestsOf(ctx.services.store).end(request, 'rejected');
    }
  }),

  watch: signedIn.input(z.object({ id: secret, sinceVersion: z.number() })).query(async ({ ctx, input, signal }) =>
    forApprover(
      await whenChanged(() => ownRequest(ctx.services, input.id, ctx.session.userId), {
        ctx,
        signal,
        sinceVersion: input.sinceVersion,
      }),
      ctx.address,
    ),
  ),
});

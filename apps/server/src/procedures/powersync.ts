import { isBanned } from '../operators/isBanned.ts';
import { streamTokensOf } from '../sync/stream/streamTokens.ts';
import { ApiError } from './ApiError.ts';
import { open, router } from './base.ts';

/**
 * For whoever holds a genuine access token, also without an open session: a ban usually ends the sessions before the
 * devices hear of it.
 */
const tokenHolder = open.use(async ({ ctx, next }) => {
  const { accounts, rows, store } = ctx.services;
  const claims = ctx.accessToken ? await accounts.readAccessToken(ctx.accessToken) : undefined;
  if (!claims) throw new ApiError('UNAUTHORIZED');
  // The password alone must not bring a clinic's patients onto a device.
  if (claims.mfa_enabled && claims.aal !== 'aal2') throw new ApiError('FORBIDDEN', { assuranceReason: 'mfa_required' });
  const person = { userId: claims.sub, sessionId: claims.session_id };
  const isForBanned = isBanned(rows, person.userId);
  return next({ ctx: { isForBanned, sign: () => streamTokensOf(store).sign({ ...person, isForBanned }) } });
});

/** What a device opens its sync stream with. */
export const powersyncRouter = router({
  credentials: tokenHolder.mutation(({ ctx }) => {
    if (!ctx.session) throw new ApiError('UNAUTHORIZED');
    if (ctx.isForBanned) throw new ApiError('FORBIDDEN');
    return ctx.sign();
  }),
  /** For the device of a banned user: it learns of the ban, and nothing else. */
  bannedCredentials: tokenHolder.mutation(({ ctx }) => {
    if (!ctx.isForBanned) throw new ApiError('FORBIDDEN');
    return ctx.sign();
  }),
});

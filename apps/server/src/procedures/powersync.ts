import { makeStreamTokens } from '../sync/stream/streamTokens.ts';
import { ApiError } from './ApiError.ts';
import { router, signedIn } from './base.ts';

const withBan = signedIn.use(({ ctx, next }) => {
  const { userId, sessionId } = ctx.session;
  const isBanned = ctx.services.rows.find('user_bans', { user_id: userId }).length > 0;
  return next({
    ctx: { isBanned, sign: () => makeStreamTokens(ctx.services.store).sign({ userId, sessionId, isBanned }) },
  });
});

/** What a device opens its sync stream with. */
export const powersyncRouter = router({
  credentials: withBan.mutation(({ ctx }) => {
    if (ctx.isBanned) throw new ApiError('FORBIDDEN');
    return ctx.sign();
  }),
  /** For the device of a banned user: it learns of the ban, and nothing else. */
  bannedCredentials: withBan.mutation(({ ctx }) => {
    if (!ctx.isBanned) throw new ApiError('FORBIDDEN');
    return ctx.sign();
  }),
});

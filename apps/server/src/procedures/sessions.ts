import { z } from 'zod';
import type { SignedInDevice } from '../auth/sessions.ts';
import { isBanned } from '../operators/isBanned.ts';
import { ApiError } from './ApiError.ts';
import { open, router } from './base.ts';

/**
 * A session that still owes a second factor is refused without `assuranceReason`. With it, the application would open
 * its challenge by itself, before the page can say that showing the factor ends other sessions.
 */
const signedIn = open.use(({ ctx, next }) => {
  const { session, services } = ctx;
  if (!session || isBanned(services.rows, session.userId)) throw new ApiError('UNAUTHORIZED');
  if (session.owesSecondFactor) throw new ApiError('FORBIDDEN');
  return next({ ctx: { ...ctx, session } });
});

type Place = { countryCode?: string; city?: string };

const describe = ({ id, client, seenAt }: SignedInDevice) => {
  const { kind = 'unknown', vendor, model, marketingName, ...names } = client.device ?? {};
  return {
    id,
    device: { kind, vendor, model, marketingName },
    os: { name: names.os ?? 'Unknown', version: names.osVersion },
    client: { name: names.client ?? 'Unknown', version: names.clientVersion },
    seenAt,
    // Never set here: it would take a service that locates IP addresses.
    location: undefined as Place | undefined,
    /** Set by the answer that ended the session. */
    endedAt: undefined as Date | undefined,
  };
};

/** Where the caller is signed in. */
export const sessionsRouter = router({
  list: signedIn.query(({ ctx: { services, session } }) => {
    const isCurrent = ({ id }: SignedInDevice) => id === session.sessionId;
    const devices = services.accounts.listDevices(session.userId);
    const ownFirst = [...devices.filter(isCurrent), ...devices.filter((device) => !isCurrent(device))];
    return ownFirst.map((device) => ({ ...describe(device), isCurrent: isCurrent(device) }));
  }),

  revoke: signedIn.input(z.object({ sessionId: z.string() })).mutation(({ ctx, input }) => {
    const { accounts } = ctx.services;
    const { userId, sessionId } = ctx.session;
    if (input.sessionId === sessionId) accounts.endSession(sessionId);
    else if (!accounts.revokeSession(userId, input.sessionId, sessionId)) throw new ApiError('NOT_FOUND');
    return { endedAt: new Date() };
  }),
});

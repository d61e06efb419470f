import { makeKeyedMutex } from '@quorvelane/domain/makeMutex';
import type { PermissionKey } from '@quorvelane/domain/permissions';
import {
  type PlatformCall,
  type PlatformPermission,
  type PlatformPermissionChecker,
  platformCallRule,
  stepUpRuleFor,
} from '@quorvelane/domain/platformPermissions';
import { initTRPC } from '@trpc/server';
import superjson, { type SuperJSONResult } from 'superjson';
import { z } from 'zod';
import type { Session } from '../auth/accounts.ts';
import type { ClientHeaders } from '../http/clientHeaders.ts';
import { takeParsed } from '../http/parseInSteps.ts';
import { rest } from '../jobs/inSteps.ts';
import { type ClinicsInSight, clinicsInSight } from '../operators/clinicsInSight.ts';
import { isBanned } from '../operators/isBanned.ts';
import { operatorRightsOf } from '../operators/platformGrants.ts';
import { rightsOf } from '../rights/rightsOf.ts';
import type { Services } from '../services.ts';
import { ApiError } from './ApiError.ts';
import { hasRecentFactor, secondFactorNeeded } from './secondFactor.ts';

export type Context = {
  services: Services;
  /** The bearer token as it was sent. `session` is set only if it is genuine and its session still open. */
  accessToken?: string;
  session?: Session;
  client: ClientHeaders;
  /** Where the call came from. */
  address: string;
  /** The server's origin as the caller addresses it: a phone doesn't reach it as "localhost". */
  origin: string;
  /** What is known of an upload once its text is read: whether it is to be refused (see `makeUploadPace`). */
  upload?: { isTooMuch: boolean };
};

/**
 * superjson copies the whole input, and an import is many megabytes: it is left out unless `meta` names values that
 * JSON lacks.
 */
const deserialize = (sent: SuperJSONResult & { note?: string }) => {
  if (sent.note) return takeParsed(sent.note);
  return sent.meta ? superjson.deserialize(sent) : sent.json;
};

const t = initTRPC.context<Context>().create({
  transformer: { serialize: superjson.serialize, deserialize },
  // Screens show messages as they are, unless it is a bare code: only sentences that were written for the user may
  // leave the server.
  errorFormatter: ({ shape, error }) => ({
    ...shape,
    message: error instanceof ApiError ? error.message : error.code.toLowerCase(),
    data: {
      code: shape.data.code,
      httpStatus: shape.data.httpStatus,
      path: shape.data.path,
      ...(error instanceof ApiError ? error.details : undefined),
    },
  }),
});

export const { router, mergeRouters, createCallerFactory } = t;

/** For everybody, also without a session. */
export const open = t.procedure;

const inTurnOf = makeKeyedMutex();

/**
 * Lets the calls of one account begin one after the other. It may send hundreds at once, and everybody else is served
 * between two of them.
 */
const turnOf = (userId: string) =>
  new Promise<void>((begin) => {
    void inTurnOf(userId, async () => {
      begin();
      await rest();
    });
  });

/** For people who have proved all that their account asks for: a password alone must not open a clinic. */
export const signedIn = open.use(async ({ ctx, getRawInput, next, type, signal }) => {
  const { services, session } = ctx;
  if (!session) throw new ApiError('UNAUTHORIZED');
  if (session.owesSecondFactor) throw secondFactorNeeded('mfa_required');
  // A large upload waits until others are parsed: the sender is judged by what they are allowed to do after that.
  await getRawInput();
  await turnOf(session.userId);
  // Nobody waits for the answer any more, but the account's other calls wait for their turns.
  if (type === 'query') signal?.throwIfAborted();
  if (!services.accounts.isSessionOpen(session.sessionId)) throw new ApiError('UNAUTHORIZED');
  // A token outlives the session that a ban has ended.
  if (isBanned(services.rows, session.userId)) throw new ApiError('FORBIDDEN');
  return next({ ctx: { ...ctx, session } });
});

/**
 * For active members of the clinic `organizationId` who hold the permission; `ctx.member` is the caller there.
 *
 *     invite: member('team_members.add').input(z.object({ name: z.string() })).mutation(...)
 */
export const member = (permission?: PermissionKey) =>
  signedIn.input(z.object({ organizationId: z.string() })).use(({ ctx, input, next }) => {
    const rights = rightsOf(ctx.services.rows, ctx.session.userId, input.organizationId);
    if (!rights || (permission && !rights.may(permission))) throw new ApiError('FORBIDDEN');
    return next({ ctx: { ...ctx, member: rights } });
  });

export type Operator = {
  userId: string;
  checker: PlatformPermissionChecker;
  clinics: ClinicsInSight;
  /**
   * Refuses whoever lacks the right, or, for a change, has not shown a second factor as lately as it asks for. To be
   * asked again after an `await`: the operator may have been dismissed meanwhile.
   */
  demand(permission: PlatformPermission): void;
};

/**
 * For those who run the service, as `PLATFORM_CALLS` says for the call of this name; `ctx.operator` is the caller. What
 * they may do and have shown is read anew for each call: whoever is dismissed is out at once.
 *
 *     list: operator('admins.list').input(z.object({ term: z.string().optional() })).query(...)
 */
export const operator = (call: PlatformCall) =>
  signedIn.use(async ({ ctx, type, getRawInput, next }) => {
    const { services, session } = ctx;
    const { accounts, store } = services;
    const readRights = () => {
      const rights = accounts.isSessionOpen(session.sessionId) && operatorRightsOf(store, session.userId);
      if (!rights) throw new ApiError('FORBIDDEN');
      return rights;
    };
    const checker = readRights();
    const { aal, amr } = accounts.assuranceOf(session.sessionId);
    if (aal !== 'aal2') throw secondFactorNeeded('mfa_required');

    const demand: Operator['demand'] = (permission) => {
      if (!readRights().can(permission)) throw new ApiError('FORBIDDEN');
      const rule = type === 'mutation' ? stepUpRuleFor(permission) : null;
      if (rule && !hasRecentFactor(amr, rule.maxAgeMinutes * 60)) throw secondFactorNeeded('mfa_stale');
    };
    const { needs, clinic } = platformCallRule(call);
    if (needs.length === 1) demand(needs[0]);
    else if (!needs.some((permission) => checker.can(permission))) throw new ApiError('FORBIDDEN');

    const clinics = clinicsInSight(store, checker);
    if (clinic) {
      const named = ((await getRawInput()) as Record<string, unknown> | undefined)?.[clinic];
      if (typeof named !== 'string') throw new ApiError('BAD_REQUEST');
      if (!clinics.has(named)) throw new ApiError('FORBIDDEN');
    }
    const caller: Operator = { userId: session.userId, checker, clinics, demand };
    return next({ ctx: { ...ctx, operator: caller } });
  });

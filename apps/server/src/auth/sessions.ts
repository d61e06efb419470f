import { randomUUID } from 'node:crypto';
import { DAY_MS, HOUR_MS, MINUTE_MS } from '@quorvelane/domain/durations';
import { type AssuranceClaims, NO_ASSURANCE } from '@quorvelane/domain/permissions';
import { linkRequestsOf } from '../deviceLinks/linkRequests.ts';
import type { ClientHeaders } from '../http/clientHeaders.ts';
import { makePace } from '../limits/makePace.ts';
import { isBanned } from '../operators/isBanned.ts';
import { lostSessionsOf } from '../restore/lostSessions.ts';
import { userScope } from '../store/bucketsOf.ts';
import type { Rows } from '../store/rows.ts';
import { scopeNewsOf } from '../store/scopeNews.ts';
import type { Store } from '../store/store.ts';
import { AuthError } from './AuthError.ts';
import { type AccessClaims, type AssuranceLevel, type AuthenticationMethod, makeAccessTokens } from './accessTokens.ts';
import type { Account } from './accounts.ts';
import { addressOf, type Contact } from './contacts.ts';
import { oneTimeCodesOf } from './oneTimeCodes.ts';
import { makeRefreshTokens, type Renewal, type SessionFacts } from './refreshTokens.ts';
import type { User } from './userOf.ts';

export type Session = {
  userId: string;
  sessionId: string;
  aal: AssuranceLevel;
  amr: AuthenticationMethod[];
  /** Only the first factor was shown so far, of an account that has a second one. */
  owesSecondFactor: boolean;
  /** When the access token ends, in seconds since the epoch. */
  expiresAt: number;
};

/** What the sign-in client stores. */
export type SessionAnswer = {
  access_token: string;
  token_type: 'bearer';
  expires_in: number;
  expires_at: number;
  refresh_token: string;
  user: User;
};

export type FirstFactor = 'password' | 'otp' | 'recovery' | 'oauth' | 'passkey';
export type SecondFactor = 'totp' | 'mfa/phone' | 'mfa/webauthn';

type SessionRow = Omit<SessionFacts, 'amr'> & {
  id: string;
  amr: string;
  /** Counts the renewals; the refresh token names the count that it may renew. */
  renewals: number;
  renewed_at: number;
  /** Null while the session holds. */
  end_reason: 'signed_out' | 'revoked' | 'token_stolen' | 'banned' | null;
};

/** A device on which the account is signed in, as it last described itself. */
export type SignedInDevice = { id: string; client: ClientHeaders; seenAt: Date };

/** All devices that run the same build, as they last described it. */
export type SignedInClients = Record<'variant' | 'version' | 'build' | 'bundle', string | null> & {
  sessions: number;
  userIds: string[];
  seenAt: Date;
};

const ACCESS_TOKEN_SECONDS = 3600;
/**
 * A refresh token gets a successor only after this time. Browsers write down what they store up to a minute later: one
 * that dies must never wake up with a token that is two renewals old, and be taken for a thief.
 */
const ROTATED_EVERY_SECONDS = 5 * 60;
/** `seen_at` is written at most so often. */
const SEEN_EVERY_SECONDS = 60;

/** So long a code that was sent for a forgotten password lets its reader set a new one. */
const RECOVERY_MS = 15 * MINUTE_MS;
/** And so often a session can end such codes and sessions with all others; one more an hour. */
const RECOVERIES_ENDED_AT_ONCE = 5;

const NEVER = new Date('9999-12-31');

const EARLY_SESSIONS = 6;
const DAY_SECONDS = DAY_MS / 1000;

/** Sessions that are open, or will be again once a ban is lifted. */
const NOT_OVER = "(end_reason is null or end_reason = 'banned')";

/** Sessions that were opened by whoever reads what is sent to the contact: a password may be somebody else's. */
const IS_BY_CODE = `instr(amr, '"password"') = 0`;

/** Whether a code to the account's contact has just taken the place of the forgotten password. */
export const isRecovering = ({ amr }: Pick<Session, 'amr'>): boolean =>
  amr.some(({ method, timestamp }) => method === 'recovery' && timestamp > (Date.now() - RECOVERY_MS) / 1000);

const nowInSeconds = () => Math.floor(Date.now() / 1000);

type Needs = {
  store: Store;
  rows: Rows;
  origin(): string;
  findAccount(by: { id: string }): Account | undefined;
  describe(account: Account): User;
};

export const makeSessions = ({ store, rows, origin, findAccount, describe }: Needs) => {
  const { sqlite } = store;
  const select = sqlite.prepare<[string], SessionRow>(
    'select id, account_id, aal, amr, renewals, renewed_at, end_reason, opened_by from sessions where id = ?',
  );
  const insert = sqlite.prepare<SessionRow & { created_at: string }>(
    `insert into sessions (id, account_id, aal, amr, renewals, renewed_at, end_reason, created_at, opened_by)
     values (@id, @account_id, @aal, @amr, @renewals, @renewed_at, @end_reason, @created_at, @opened_by)`,
  );
  const selectOtherOpener = sqlite.prepare<[string, string | null]>(
    'select 1 from sessions where account_id = ? and opened_by is not null and opened_by is not ? limit 1',
  );
  const selectFirstByCode = sqlite
    .prepare<[string, string], string | null>(
      `select min(created_at) from sessions where account_id = ? and opened_by = ? and ${IS_BY_CODE}`,
    )
    .pluck();
  const renew = sqlite.prepare('update sessions set renewals = ?, renewed_at = ? where id = ?');
  const news = scopeNewsOf(store);
  /** A statement that ends sessions, and tells the streams of their devices. Returns whether there were any. */
  const ending = <Values extends unknown[]>(sql: string) => {
    const statement = sqlite.prepare<Values, string>(`${sql} returning account_id`).pluck();
    return (...values: Values): boolean => {
      const ended = statement.all(...values);
      for (const accountId of ended) news.add(userScope(accountId));
      return ended.length > 0;
    };
  };
  const end = ending<[string, string]>(`update sessions set end_reason = ? where id = ? and ${NOT_OVER}`);
  // Also those that were signed out before: a stranger's device would stay known to the account (see knownDevices.ts).
  const endOthers = ending<[string, string | null, string, string]>(
    `update sessions set end_reason = 'revoked'
     where account_id = ? and id is not ? and (opened_by is not ? or not ${IS_BY_CODE})
       and not (created_at > ? and instr(amr, '"recovery"') > 0)
       and (${NOT_OVER} or end_reason = 'signed_out')`,
  );
  const recoveriesEnded = makePace('recoveries that sessions end', RECOVERIES_ENDED_AT_ONCE, HOUR_MS);
  /**
   * Whoever ends other sessions also ends codes, and sessions that took the place of a forgotten password: a thief may
   * have begun them. But a thief who does that again and again must not keep the owner out, so then these stay.
   */
  const keepsRecoveries = (userId: string, askerId: string | undefined): boolean => {
    const asker = askerId ? select.get(askerId) : undefined;
    return Boolean(asker && !isRecovering({ amr: JSON.parse(asker.amr) }) && recoveriesEnded.take(userId));
  };
  const raise = sqlite.prepare("update sessions set aal = 'aal2', amr = ? where id = ?");
  const endLower = ending<[string]>(
    "update sessions set end_reason = 'revoked' where account_id = ? and aal = 'aal1' and end_reason is null",
  );
  const lower = sqlite.prepare("update sessions set aal = 'aal1' where account_id = ?");
  const suspend = ending<[string]>(
    "update sessions set end_reason = 'banned' where account_id = ? and end_reason is null",
  );
  const resume = sqlite.prepare("update sessions set end_reason = null where account_id = ? and end_reason = 'banned'");
  const endOwn = ending<[string, string]>(
    "update sessions set end_reason = 'revoked' where id = ? and account_id = ? and end_reason is null",
  );
  const note = sqlite.prepare<{ id: string; client: string | null; now: number; lately: number }>(`
    update sessions set client = coalesce(@client, client), seen_at = @now
    where id = @id and (seen_at is null or seen_at <= @lately or client is not coalesce(@client, client))
  `);
  const selectOpen = sqlite.prepare<[string], { id: string; client: string | null; seen_at: number }>(`
    select id, client, coalesce(seen_at, renewed_at) as seen_at from sessions
    where account_id = ? and end_reason is null order by 3 desc, id
  `);

  const selectEarly = sqlite
    .prepare<[string, number], string>(
      `select id from sessions where account_id = ? and coalesce(seen_at, renewed_at) > ?
       order by created_at limit ${EARLY_SESSIONS}`,
    )
    .pluck();

  // Leaves out sessions that have never called: they haven't described their client yet.
  const selectClients = sqlite.prepare<
    [number],
    Omit<SignedInClients, 'userIds' | 'seenAt'> & { user_ids: string; seen_at: number }
  >(`
    select client ->> 'variant' as variant, client ->> 'version' as version, client ->> 'build' as build,
      client ->> 'bundle' as bundle, count(*) as sessions, json_group_array(distinct account_id) as user_ids,
      max(coalesce(seen_at, renewed_at)) as seen_at
    from sessions
    where end_reason is null and coalesce(seen_at, renewed_at) >= ? and (client is not null or seen_at is not null)
    group by 1, 2, 3, 4
  `);

  const accessTokens = makeAccessTokens(store);
  const refreshTokens = makeRefreshTokens(store);
  const links = linkRequestsOf(store);
  const lostSessions = lostSessionsOf(store);
  const codes = oneTimeCodesOf(store);

  const userBanned = () => new AuthError(403, 'user_banned', 'User is banned');

  /** Why a session that ended is refused. */
  const refusalOf = (session: SessionRow | undefined) => {
    if (session?.end_reason === 'banned') return userBanned();
    return session?.end_reason === 'revoked'
      ? new AuthError(403, 'session_revoked', 'The session was ended by its owner')
      : new AuthError(403, 'session_not_found', 'Session from session_id claim in JWT does not exist');
  };

  /**
   * Opens a session again that began after the copy from which the server was restored. Never with more than was shown
   * for it, nor with less than the account asks for now: then its user signs in anew. A banned user's is suspended. One
   * that was ended from elsewhere stays so: its device, perhaps a stolen one, hides the clinic only if it learns that.
   */
  const restore = (id: string, { account_id, aal, amr, opened_by }: SessionFacts, renewals = 0): void => {
    if (select.get(id)) return;
    const beganAt = Math.min(...amr.map(({ timestamp }) => timestamp));
    const account = findAccount({ id: account_id });
    if (!account || !lostSessions.has(beganAt)) return;
    const isEnded = lostSessions.isEnded(account_id, beganAt);
    const asksForSecond = describe(account).factors.some(({ status }) => status === 'verified');
    if (asksForSecond && aal !== 'aal2' && !isEnded) return;
    const session: SessionRow = {
      id,
      account_id,
      aal: asksForSecond ? aal : 'aal1',
      amr: JSON.stringify(amr),
      renewals,
      renewed_at: nowInSeconds(),
      end_reason: isEnded ? 'revoked' : isBanned(rows, account_id) ? 'banned' : null,
      opened_by,
    };
    store.transaction(() => insert.run({ ...session, created_at: new Date(beganAt * 1000).toISOString() }));
  };

  /** What a genuine access token says, also when its session has ended meanwhile. */
  const readAccessToken = async (accessToken: string): Promise<AccessClaims | undefined> => {
    const claims = await accessTokens.verify(accessToken);
    if (claims) restore(claims.session_id, { ...claims, account_id: claims.sub, opened_by: claims.opened_by ?? null });
    return claims;
  };

  const requireOpen = (sessionId: string): SessionRow => {
    const session = select.get(sessionId);
    if (!session || session.end_reason) throw refusalOf(session);
    return session;
  };

  const answerOf = async (session: SessionRow, known?: Account): Promise<SessionAnswer> => {
    const account = known ?? findAccount({ id: session.account_id });
    if (!account) throw refusalOf(undefined);
    const user = describe(account);
    const expiresAt = nowInSeconds() + ACCESS_TOKEN_SECONDS;
    const { id: sessionId, account_id, aal, renewals, opened_by } = session;
    const amr = JSON.parse(session.amr) as AuthenticationMethod[];
    const claims = {
      sub: account.id,
      exp: expiresAt,
      session_id: sessionId,
      aal,
      amr,
      opened_by,
      email: user.email,
      phone: user.phone,
      app_metadata: user.app_metadata,
      user_metadata: user.user_metadata,
      is_anonymous: false,
      mfa_enabled: user.factors.some(({ status }) => status === 'verified'),
    };
    return {
      access_token: await accessTokens.sign(claims, `${origin()}/auth/v1`),
      token_type: 'bearer',
      expires_in: ACCESS_TOKEN_SECONDS,
      expires_at: expiresAt,
      refresh_token: refreshTokens.write({ sessionId, renewals, facts: { account_id, aal, amr, opened_by } }),
      user,
    };
  };

  /** Opens a session for a person who has just proved who they are, by this contact if by any. */
  const startSession = async (account: Account, method: FirstFactor, contact?: Contact): Promise<SessionAnswer> => {
    const now = nowInSeconds();
    const session: SessionRow = {
      id: randomUUID(),
      account_id: account.id,
      aal: 'aal1',
      amr: JSON.stringify([{ method, timestamp: now } satisfies AuthenticationMethod]),
      renewals: 0,
      renewed_at: now,
      end_reason: null,
      opened_by: contact ? addressOf(contact) : null,
    };
    if (isBanned(rows, account.id)) throw userBanned();
    // Not after an `await`: whatever ends the account's sessions meanwhile must find this one, too.
    store.transaction(() => insert.run({ ...session, created_at: new Date().toISOString() }));
    return answerOf(session, account);
  };

  /**
   * After a second factor, also a repeated one: the session goes on at the higher level. Those of the account that
   * have shown only the first factor end.
   */
  const raiseSession = (sessionId: string, method: SecondFactor): Promise<SessionAnswer> =>
    answerOf(
      store.transaction((): SessionRow => {
        const session = requireOpen(sessionId);
        const before = (JSON.parse(session.amr) as AuthenticationMethod[]).filter((known) => known.method !== method);
        const amr = JSON.stringify([{ method, timestamp: nowInSeconds() }, ...before]);
        raise.run(amr, sessionId);
        endLower(session.account_id);
        return { ...session, aal: 'aal2', amr };
      }),
    );

  /**
   * The session after a renewal (refresh token rotation). The token before the current one gets the current one again,
   * however late: its answer may have been lost with the network. If an even older one is used, somebody has copied it.
   *
   * A banned user's sessions are renewed, too. Their tokens open nothing but the news of the ban: a device that was off
   * when it came would never learn of it, and go on showing its clinics.
   */
  const rotate = ({ sessionId, renewals, facts }: Renewal): SessionRow | AuthError =>
    store.transaction(() => {
      if (facts) restore(sessionId, facts, renewals);
      const session = select.get(sessionId);
      if (!session || (session.end_reason && session.end_reason !== 'banned')) return refusalOf(session);
      const now = nowInSeconds();
      const behind = session.renewals - renewals;
      if (behind === 0 && now - session.renewed_at < ROTATED_EVERY_SECONDS) return session;
      if (behind > 1) {
        end('token_stolen', sessionId);
        return new AuthError(400, 'refresh_token_already_used', 'Invalid Refresh Token: Already Used');
      }
      // Also for the token before the current one: the device gets that only now.
      renew.run(renewals + 1, now, sessionId);
      return { ...session, renewals: renewals + 1, renewed_at: now };
    });

  const refreshSession = async (refreshToken: string): Promise<SessionAnswer> => {
    const renewal = refreshTokens.read(refreshToken);
    const session = renewal && rotate(renewal);
    if (session instanceof AuthError) throw session;
    if (!session) throw new AuthError(400, 'refresh_token_not_found', 'Invalid Refresh Token: Refresh Token Not Found');
    return answerOf(session);
  };

  /** The session of an access token; throws an AuthError that says why there is none. */
  const requireSession = async (accessToken: string): Promise<Session> => {
    const claims = await readAccessToken(accessToken);
    if (!claims) throw new AuthError(403, 'bad_jwt', 'invalid JWT: unable to parse or verify signature');
    const session = requireOpen(claims.session_id);
    return {
      userId: session.account_id,
      sessionId: session.id,
      aal: claims.aal,
      amr: claims.amr,
      owesSecondFactor: claims.mfa_enabled && claims.aal !== 'aal2',
      expiresAt: claims.exp,
    };
  };

  return {
    publicKey: accessTokens.publicKey,
    startSession,
    raiseSession,
    refreshSession,
    requireSession,

    /** New tokens for an open session, as it is. */
    continueSession: async (sessionId: string): Promise<SessionAnswer> => answerOf(requireOpen(sessionId)),

    /** When an account has no second factor left, what was shown of it counts for nothing. */
    lowerSessions: (userId: string): void => void store.transaction(() => lower.run(userId)),

    readAccessToken,

    /** The session of an access token that is genuine, not expired, and whose session still holds. */
    verifyAccessToken: async (accessToken: string): Promise<Session | undefined> => {
      try {
        return await requireSession(accessToken);
      } catch (error) {
        if (error instanceof AuthError) return undefined;
        throw error;
      }
    },

    /** Whose session an access token still opens, if it was signed or checked before: asked of every request. */
    findHolder: (accessToken: string): string | undefined => {
      const session = select.get(accessTokens.find(accessToken)?.session_id ?? '');
      return session?.end_reason === null ? session.account_id : undefined;
    },

    /** What was shown of the person up to now: an access token may say more for an hour after a factor is gone. */
    assuranceOf: (sessionId: string): AssuranceClaims => {
      const session = select.get(sessionId);
      return session ? { aal: session.aal, amr: JSON.parse(session.amr) } : NO_ASSURANCE;
    },

    /** The address or number by which somebody came in; null where that is not known. */
    openerOf: (sessionId: string): string | null => select.get(sessionId)?.opened_by ?? null,

    /** Whether anybody ever came into the account by another contact than this one. */
    wasOpenedOtherwise: (userId: string, address: string | null): boolean =>
      selectOtherOpener.get(userId, address) !== undefined,

    /** Since when somebody who reads what is sent there has come into the account by this contact. */
    firstEntryBy: (userId: string, address: string): string | null => selectFirstByCode.get(userId, address) ?? null,

    /**
     * Whether the session is one of the account's first, among those that were used within a day: whoever is in can open
     * hundreds. Those that have ended count, too: a guesser would else go from one to the next.
     */
    isEarlySession: ({ userId, sessionId }: Pick<Session, 'userId' | 'sessionId'>): boolean =>
      selectEarly.all(userId, nowInSeconds() - DAY_SECONDS).includes(sessionId),

    /** Throws for a session that has ended since its request began. */
    demandOpen: (sessionId: string): void => void requireOpen(sessionId),

    /** For whoever serves a session for long: ask again after each commit. */
    isSessionOpen: (sessionId: string): boolean => select.get(sessionId)?.end_reason === null,

    /** Ends one session as a sign-out on its own device does. */
    endSession: (sessionId: string): void => {
      store.transaction(() => end('signed_out', sessionId));
    },

    /**
     * Ends a user's sessions from elsewhere: those devices stop showing data at once. What they have begun goes with
     * them, or it would open the account again. `keepReaderOf`: whoever came in by a code to this contact stays.
     */
    endSessions: (userId: string, { except, keepReaderOf }: { except?: string; keepReaderOf?: string } = {}): void => {
      store.transaction(() => {
        const isKept = keepReaderOf === undefined && keepsRecoveries(userId, except);
        const keptSince = isKept ? new Date(Date.now() - RECOVERY_MS) : NEVER;
        endOthers(userId, except ?? null, keepReaderOf ?? '', keptSince.toISOString());
        lostSessions.endAll(userId);
        links.endAll(userId);
        codes.endWaysIn(userId, { keepRecovery: isKept });
      });
    },

    /**
     * For a ban: nothing opens with the user's sessions until it is lifted. Then they go on: their devices may hold
     * work that was never sent, and signing in anew could wipe it.
     */
    suspendSessions: (userId: string): void => {
      store.transaction(() => {
        suspend(userId);
        links.endAll(userId);
        codes.endWaysIn(userId);
      });
    },
    resumeSessions: (userId: string): void => void store.transaction(() => resume.run(userId)),

    /**
     * Ends one of a user's sessions from another; false when they have no such session. What was begun on any of their
     * devices goes with it: a stranger could open the account again from there.
     */
    revokeSession: (userId: string, sessionId: string, askerId?: string): boolean =>
      store.transaction(() => {
        const isKept = keepsRecoveries(userId, askerId);
        if (isKept && isRecovering({ amr: JSON.parse(select.get(sessionId)?.amr ?? '[]') })) return false;
        const isEnded = endOwn(sessionId, userId);
        if (isEnded) {
          links.endAll(userId);
          codes.endWaysIn(userId, { keepRecovery: isKept });
        }
        return isEnded;
      }),

    /** Where a user is signed in, the last seen first. */
    listDevices: (userId: string): SignedInDevice[] =>
      selectOpen.all(userId).map(({ id, client, seen_at }) => ({
        id,
        client: JSON.parse(client ?? '{}') as ClientHeaders,
        seenAt: new Date(seen_at * 1000),
      })),

    /** What runs on the devices that are signed in and were here since then, in seconds since the epoch. */
    listClients: (since: number): SignedInClients[] =>
      selectClients.all(since).map(({ user_ids, seen_at, ...client }) => ({
        ...client,
        userIds: JSON.parse(user_ids) as string[],
        seenAt: new Date(seen_at * 1000),
      })),

    /**
     * Notes that the session's device was here, and how it described itself. Wakes no sync stream, as it is no
     * transaction.
     */
    noteRequest: (sessionId: string, client: ClientHeaders): void => {
      const json = JSON.stringify(client);
      const now = nowInSeconds();
      const seen = { id: sessionId, client: json === '{}' ? null : json, now, lately: now - SEEN_EVERY_SECONDS };
      store.aheadOfDisk(() => note.run(seen));
    },
  };
};

import { HOUR_MS } from '@quorvelane/domain/durations';
import { type Context, Hono } from 'hono';
import { z } from 'zod';
import { makePace } from '../../limits/makePace.ts';
import type { Asker } from '../../limits/messageLimits.ts';
import { networkOf } from '../../limits/networkOf.ts';
import { type Counts, giveBackEach, takeEach } from '../../limits/takeEach.ts';
import { platformGrantsOf } from '../../operators/platformGrants.ts';
import { hasRecentFactor } from '../../procedures/secondFactor.ts';
import type { Services } from '../../services.ts';
import type { PhoneAppSigners } from '../../website/phoneAppRoutes.ts';
import { AuthError, TooManyTries } from '../AuthError.ts';
import { accountAsker } from '../accountAsker.ts';
import type { Session } from '../accounts.ts';
import { challengesOf } from '../challenges.ts';
import { changeWaysIn } from '../changeWaysIn.ts';
import { readPhone, toDigits } from '../contacts.ts';
import { knownDevicesOf } from '../knownDevices.ts';
import { secondFactorMessage } from '../messages.ts';
import { type Guesser, oneTimeCodesOf } from '../oneTimeCodes.ts';
import {
  checkPasskey,
  makeAsker,
  type NewPasskey,
  newCredential,
  readNewPasskey,
  usedCredential,
} from '../passkeys/credentials.ts';
import { creationOptions, requestOptions } from '../passkeys/options.ts';
import { type Factor, factorsOf } from '../secondFactors/factors.ts';
import { findTotpStep, makeTotpSecret, totpAddress } from '../secondFactors/totp.ts';
import { demandWayTo, sendCodes } from '../sendCodes.ts';
import { readBody, readFullSession, readSession, remoteAddress, secondFactorNeeded, strangerOf } from './request.ts';

const ISSUER = 'Quorvelane';
/**
 * So many wrong codes at once, and then one after each wait. Three codes of an authenticator app hold at any time:
 * whoever has stolen a password and tries for a whole year finds one with a chance of 3 in 100.
 */
const WRONG_CODES = 10;
const WRONG_CODES_OF_ALL_STRANGERS = 20;
const ANOTHER_WRONG_CODE_MS = HOUR_MS;
/** Longer than for all together: a thief with one address must not use up what the owner needs on a new device. */
const ANOTHER_OF_NETWORK_MS = 2 * HOUR_MS;
/** The same as for changes in the operators' console. */
const CONFIRMED_SECONDS = 5 * 60;

const friendlyName = { friendly_name: z.string().trim().max(100).optional() };
const enrollInput = z.discriminatedUnion('factor_type', [
  z.object({ factor_type: z.literal('totp'), ...friendlyName }),
  z.object({ factor_type: z.literal('phone'), phone: z.string(), ...friendlyName }),
  z.object({ factor_type: z.literal('webauthn'), ...friendlyName }),
]);
const challengeInput = z.object({ channel: z.enum(['sms', 'whatsapp']).default('whatsapp') });
const verifyInput = z.object({
  challenge_id: z.string().default(''),
  code: z.string().default(''),
  webauthn: z.object({ credential_response: z.unknown() }).optional(),
});

const METHODS = { totp: 'totp', phone: 'mfa/phone', webauthn: 'mfa/webauthn' } as const;

/** Thieves of a password must not use up the tries of an owner who comes in by a code, or with Google, on a new phone. */
const cameByPassword = ({ amr }: Session) => amr.some(({ method }) => method === 'password');

/** Second factors: authenticator apps, phones and passkeys, which show that the first one was not merely stolen. */
export const makeFactorRoutes = (services: Services, signers?: PhoneAppSigners) => {
  const { accounts, outbox, store } = services;
  const asked = makeAsker(services, signers);
  const factors = factorsOf(store);
  const challenges = challengesOf(store);
  const codes = oneTimeCodesOf(store);
  const knownDevices = knownDevicesOf(store);
  const ownersTries = makePace('wrong second factors, one device', WRONG_CODES, ANOTHER_WRONG_CODE_MS);
  const networkTries = makePace('wrong second factors, one network', WRONG_CODES, ANOTHER_OF_NETWORK_MS);
  const strangersTries = makePace(
    'wrong second factors, all strangers',
    WRONG_CODES_OF_ALL_STRANGERS,
    ANOTHER_WRONG_CODE_MS,
  );

  const requireFactor = ({ userId, owesSecondFactor }: Session, id: string): Factor => {
    const factor = factors.list(userId).find((known) => known.id === id);
    if (!factor) throw new AuthError(404, 'mfa_factor_not_found', 'Factor not found');
    // Whoever knows only the password could finish a set-up with a device of their own.
    if (owesSecondFactor && factor.status === 'unverified') throw secondFactorNeeded();
    return factor;
  };

  /**
   * For changes of the factors of those who run the service: whoever sits at their open console could else add a phone
   * of their own, and confirm with it whatever the console wants confirmed.
   */
  const requireConfirmed = ({ userId, sessionId }: Session): void => {
    if (!platformGrantsOf(store).isOperator(userId) || !factors.hasVerified(userId)) return;
    if (hasRecentFactor(accounts.assuranceOf(sessionId).amr, CONFIRMED_SECONDS)) return;
    throw new AuthError(403, 'reauthentication_needed', 'A second factor must be shown first');
  };

  /**
   * Whoever has shown only the first factor may have stolen it, and can open as many sessions as they like: they share
   * the account's tries, which begin anew with another password. Set for who is at home in the account.
   */
  const ownerOf = (c: Context, { userId, sessionId, owesSecondFactor }: Session): string | undefined =>
    owesSecondFactor ? knownDevices.find(c, userId) : sessionId;

  const triesOf = (c: Context, session: Session, owner: string | undefined): Counts => {
    if (owner) return [[ownersTries, owner]];
    const account = accounts.requireAccount(session.userId);
    const guessed = `${account.id} ${cameByPassword(session) ? account.password_hash : ''}`;
    return [
      [networkTries, `${strangerOf(c, services, account).network} ${guessed}`],
      [strangersTries, guessed],
    ];
  };

  /** Null for those who run the service: their console asks for a code every five minutes, the whole day. */
  const codeAskerOf = (c: Context, session: Session, { status }: Factor, phone: string): Asker | null => {
    const { userId, owesSecondFactor } = session;
    if (owesSecondFactor) return strangerOf(c, services, accounts.requireAccount(userId));
    if (status === 'verified' && platformGrantsOf(store).isOperator(userId)) return null;
    return accountAsker(services, userId, remoteAddress(c, services), phone);
  };

  /** The factor after a right answer; undefined for a wrong one. */
  const answered = (factor: Factor, answer: z.infer<typeof verifyInput>, guesser: Guesser) => {
    const { challenge_id, code, webauthn } = answer;
    switch (factor.type) {
      case 'phone':
        return codes.confirm('second_factor', factor.id, code, guesser) && factor;
      case 'totp': {
        const last_step = findTotpStep(factor.secret ?? '', toDigits(code));
        if (last_step === undefined) return undefined;
        // Whoever has just confirmed something here with it, and signs in on another device, waits for the next one.
        if (last_step <= factor.last_step) throw new AuthError(422, 'totp_code_used', 'This code was used already');
        return { ...factor, last_step };
      }
      case 'webauthn': {
        const response = webauthn?.credential_response;
        if (!factor.passkey) {
          const credential = newCredential.safeParse(response).data;
          return credential && { ...factor, passkey: JSON.stringify(readNewPasskey(credential, asked(challenge_id))) };
        }
        const known = JSON.parse(factor.passkey) as NewPasskey;
        const credential = usedCredential.safeParse(response).data;
        if (credential?.id !== known.credentialId) return undefined;
        const signCount = checkPasskey(credential, asked(challenge_id), known);
        return { ...factor, passkey: JSON.stringify({ ...known, signCount }) };
      }
    }
  };

  /** What the device is asked for: to make a passkey at first, then to use it. */
  const passkeyRequest = ({ account_id, passkey }: Factor, challenge: string) => {
    const known = passkey && (JSON.parse(passkey) as NewPasskey).credentialId;
    return known
      ? { type: 'request', credential_options: { publicKey: requestOptions(asked(challenge), [known]) } }
      : {
          type: 'create',
          credential_options: { publicKey: creationOptions(asked(challenge), accounts.requireAccount(account_id)) },
        };
  };

  const app = new Hono();

  app.post('/', async (c) => {
    const session = await readFullSession(c, accounts);
    const { userId } = session;
    requireConfirmed(session);
    const input = await readBody(c, enrollInput);
    const phone = input.factor_type === 'phone' ? readPhone(input.phone) : null;
    if (phone) demandWayTo(services, { phone });
    const secret = input.factor_type === 'totp' ? makeTotpSecret() : null;
    const { id, type, friendly_name } = factors.enroll({
      account_id: userId,
      type: input.factor_type,
      friendly_name: input.friendly_name || null,
      phone,
      secret,
    });
    const factor = { id, type, friendly_name: friendly_name ?? undefined };
    if (!secret) return c.json({ ...factor, phone: phone ?? undefined });
    const { email, phone: ownPhone } = accounts.requireAccount(userId);
    return c.json({ ...factor, totp: { secret, uri: totpAddress(secret, email ?? ownPhone ?? '', ISSUER) } });
  });

  app.post('/:id/challenge', async (c) => {
    const session = await readSession(c, accounts);
    const factor = requireFactor(session, c.req.param('id'));
    const { id, type, phone } = factor;
    const { channel } = await readBody(c, challengeInput);
    const accountId = ownerOf(c, session) && session.userId;
    // The sign-in screen may begin twice at once: the one code that was sent then answers both.
    if (phone && !codes.secondsToNext('second_factor', id, accountId)) {
      await sendCodes(services, { phone }, () => {
        const asker = codeAskerOf(c, session, factor, phone);
        const request = { contact: id, recipient: phone, asker, accountId };
        const issued = codes.issueOrShare({ purpose: 'second_factor', ...request });
        if (issued) outbox.send(secondFactorMessage(phone, issued.code, channel));
        return [issued];
      });
    }
    const challenge = challenges.begin('second_factor', id);
    return c.json({
      id: challenge.id,
      type,
      expires_at: Math.floor(challenge.expiresAt / 1000),
      webauthn: type === 'webauthn' ? passkeyRequest(factor, challenge.id) : undefined,
    });
  });

  app.post('/:id/verify', async (c) => {
    const session = await readSession(c, accounts);
    const { userId, sessionId } = session;
    const factor = requireFactor(session, c.req.param('id'));
    const answer = await readBody(c, verifyInput);
    if (challenges.find('second_factor', answer.challenge_id)?.subject !== factor.id) {
      throw new AuthError(422, 'mfa_challenge_expired', 'MFA challenge has expired, verify against another challenge');
    }
    // Counted before it is judged, and without an `await` in between: guesses may come all at once.
    const owner = ownerOf(c, session);
    const tries = triesOf(c, session, owner);
    const wait = takeEach(tries);
    if (wait) throw new TooManyTries(wait, 'over_request_rate_limit');
    const network = networkOf(remoteAddress(c, services));
    const verified = answered(factor, answer, { network, ownerId: owner && userId });
    if (!verified) throw new AuthError(422, 'mfa_verification_failed', 'Invalid MFA code entered');
    giveBackEach(tries);
    // Whoever needs a code every five minutes mistypes some, but has just shown who they are.
    if (owner) ownersTries.forget(owner);
    challenges.end(answer.challenge_id);
    const mark = () => factors.markVerified(verified);
    if (factor.status === 'verified') mark();
    else changeWaysIn(services, userId, 'second_factor', mark, { isFurther: true });
    const raised = await accounts.raiseSession(sessionId, METHODS[factor.type]);
    knownDevices.remember(c, raised);
    return c.json(raised);
  });

  app.delete('/:id', async (c) => {
    const session = await readFullSession(c, accounts);
    const { userId } = session;
    const { id, status } = requireFactor(session, c.req.param('id'));
    if (status === 'verified') requireConfirmed(session);
    store.transaction(() => {
      const hadOne = factors.hasVerified(userId);
      if (status === 'verified') changeWaysIn(services, userId, 'second_factor', () => factors.remove(id));
      else factors.remove(id);
      if (factors.hasVerified(userId)) return;
      if (hadOne && platformGrantsOf(store).isOperator(userId)) {
        throw new AuthError(422, 'operator_factor_required', 'Whoever runs the service must keep a second factor');
      }
      accounts.lowerSessions(userId);
    });
    return c.json({ id });
  });

  return app;
};

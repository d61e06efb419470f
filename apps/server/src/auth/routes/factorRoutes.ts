import { HOUR_MS } from '@quorvelane/domain/durations';
import { Hono } from 'hono';
import { z } from 'zod';
import { makeTryLimit } from '../../limits/tryLimit.ts';
import { platformGrantsOf } from '../../operators/platformGrants.ts';
import { hasRecentFactor } from '../../procedures/secondFactor.ts';
import type { Services } from '../../services.ts';
import { AuthError, TooManyTries } from '../AuthError.ts';
import type { Session } from '../accounts.ts';
import { challengesOf } from '../challenges.ts';
import { changeWaysIn } from '../changeWaysIn.ts';
import { readPhone, toDigits } from '../contacts.ts';
import { knownDevicesOf } from '../knownDevices.ts';
import { secondFactorMessage } from '../messages.ts';
import { oneTimeCodesOf } from '../oneTimeCodes.ts';
import {
  checkPasskey,
  type NewPasskey,
  newCredential,
  readNewPasskey,
  usedCredential,
} from '../passkeys/credentials.ts';
import { creationOptions, requestOptions } from '../passkeys/options.ts';
import { type Factor, factorsOf } from '../secondFactors/factors.ts';
import { findTotpStep, makeTotpSecret, totpAddress } from '../secondFactors/totp.ts';
import { readBody, readFullSession, readSession, secondFactorNeeded, strangerOf } from './request.ts';

const ISSUER = 'Quorvelane';
const WRONG_CODES_PER_HOUR = 10;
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

/** Second factors: authenticator apps, phones and passkeys, which show that the first one was not merely stolen. */
export const makeFactorRoutes = (services: Services) => {
  const { accounts, outbox, store } = services;
  const factors = factorsOf(store);
  const challenges = challengesOf(store);
  const codes = oneTimeCodesOf(store);
  const wrongCodes = makeTryLimit(WRONG_CODES_PER_HOUR, HOUR_MS);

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

  /** The factor after a right answer; undefined for a wrong one. */
  const answered = (factor: Factor, { challenge_id, code, webauthn }: z.infer<typeof verifyInput>) => {
    switch (factor.type) {
      case 'phone':
        return codes.confirm('second_factor', factor.id, code) && factor;
      case 'totp': {
        const last_step = findTotpStep(factor.secret ?? '', toDigits(code), factor.last_step);
        return last_step === undefined ? undefined : { ...factor, last_step };
      }
      case 'webauthn': {
        const response = webauthn?.credential_response;
        if (!factor.passkey) {
          const credential = newCredential.safeParse(response).data;
          return credential && { ...factor, passkey: JSON.stringify(readNewPasskey(credential, challenge_id)) };
        }
        const known = JSON.parse(factor.passkey) as NewPasskey;
        const credential = usedCredential.safeParse(response).data;
        if (credential?.id !== known.credentialId) return undefined;
        const signCount = checkPasskey(credential, challenge_id, known);
        return { ...factor, passkey: JSON.stringify({ ...known, signCount }) };
      }
    }
  };

  /** What the device is asked for: to make a passkey at first, then to use it. */
  const passkeyRequest = ({ account_id, passkey }: Factor, challenge: string) => {
    const known = passkey && (JSON.parse(passkey) as NewPasskey).credentialId;
    return known
      ? { type: 'request', credential_options: { publicKey: requestOptions(challenge, [known]) } }
      : {
          type: 'create',
          credential_options: { publicKey: creationOptions(challenge, accounts.requireAccount(account_id)) },
        };
  };

  const app = new Hono();

  app.post('/', async (c) => {
    const session = await readFullSession(c, accounts);
    const { userId } = session;
    requireConfirmed(session);
    const input = await readBody(c, enrollInput);
    const phone = input.factor_type === 'phone' ? readPhone(input.phone) : null;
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
    // The sign-in screen may begin twice at once: the one code that was sent then answers both.
    if (phone && !codes.secondsToNext('second_factor', id)) {
      store.transaction(() => {
        // Whoever has shown only a password may be a stranger.
        const asker = session.owesSecondFactor
          ? strangerOf(c, services, accounts.requireAccount(session.userId))
          : { key: session.userId };
        const { code } = codes.issue({
          purpose: 'second_factor',
          contact: id,
          recipient: phone,
          asker,
          accountId: factor.account_id,
        });
        outbox.send(secondFactorMessage(phone, code, channel));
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
    // Others may know the password, and guess: the owner's devices have tries of their own.
    const guesser = knownDevicesOf(store).find(c, userId) ?? userId;
    const wait = wrongCodes.take(guesser);
    if (wait) throw new TooManyTries(wait, 'over_request_rate_limit');
    const verified = answered(factor, answer);
    if (!verified) throw new AuthError(422, 'mfa_verification_failed', 'Invalid MFA code entered');
    wrongCodes.giveBack(guesser);
    challenges.end(answer.challenge_id);
    if (factor.status === 'verified') factors.markVerified(verified);
    else changeWaysIn(services, userId, 'second_factor', () => factors.markVerified(verified));
    return c.json(await accounts.raiseSession(sessionId, METHODS[factor.type]));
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

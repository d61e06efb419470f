import { Hono } from 'hono';
import { z } from 'zod';
import type { Services } from '../../services.ts';
import { AuthError, TooManyTries } from '../AuthError.ts';
import { challengesOf } from '../challenges.ts';
import { readPhone, toDigits } from '../contacts.ts';
import { secondFactorMessage } from '../messages.ts';
import { oneTimeCodesOf } from '../oneTimeCodes.ts';
import { type Factor, factorsOf } from '../secondFactors/factors.ts';
import { findTotpStep, makeTotpSecret, totpAddress } from '../secondFactors/totp.ts';
import { makeTryLimit } from '../tryLimit.ts';
import { readBody, readFullSession, readSession } from './request.ts';

const ISSUER = 'Quorvelane';
const WRONG_CODES_PER_HOUR = 10;

const friendlyName = { friendly_name: z.string().trim().max(100).optional() };
const enrollInput = z.discriminatedUnion('factor_type', [
  z.object({ factor_type: z.literal('totp'), ...friendlyName }),
  z.object({ factor_type: z.literal('phone'), phone: z.string(), ...friendlyName }),
]);
const challengeInput = z.object({ channel: z.enum(['sms', 'whatsapp']).default('whatsapp') });
const verifyInput = z.object({ challenge_id: z.string().default(''), code: z.string() });

/** Authenticator apps and phones that show, after the first factor, that it was not merely stolen. */
export const makeFactorRoutes = ({ accounts, outbox, store }: Services) => {
  const factors = factorsOf(store);
  const challenges = challengesOf(store);
  const codes = oneTimeCodesOf(store);
  const wrongCodes = makeTryLimit(WRONG_CODES_PER_HOUR, 60 * 60_000);

  const requireFactor = (userId: string, id: string): Factor => {
    const factor = factors.list(userId).find((known) => known.id === id);
    if (!factor) throw new AuthError(404, 'mfa_factor_not_found', 'Factor not found');
    return factor;
  };

  /** Spends the code; the step is that of an authenticator app. Undefined for a wrong one. */
  const spendCode = ({ id, secret, last_step }: Factor, code: string): { step: number } | undefined => {
    if (!secret) return codes.confirm('second_factor', id, code) && { step: 0 };
    const step = findTotpStep(secret, toDigits(code), last_step);
    return step === undefined ? undefined : { step };
  };

  const app = new Hono();

  app.post('/', async (c) => {
    const { userId } = await readFullSession(c, accounts);
    const input = await readBody(c, enrollInput);
    const phone = input.factor_type === 'phone' ? readPhone(input.phone) : null;
    const secret = phone ? null : makeTotpSecret();
    const { id, type, friendly_name } = factors.enroll({
      account_id: userId,
      type: input.factor_type,
      friendly_name: input.friendly_name || null,
      phone,
      secret,
    });
    const factor = { id, type, friendly_name: friendly_name ?? undefined };
    if (!secret) return c.json({ ...factor, phone });
    const { email, phone: ownPhone } = accounts.requireAccount(userId);
    return c.json({ ...factor, totp: { secret, uri: totpAddress(secret, email ?? ownPhone ?? '', ISSUER) } });
  });

  app.post('/:id/challenge', async (c) => {
    const { userId } = await readSession(c, accounts);
    const { id, type, phone } = requireFactor(userId, c.req.param('id'));
    const { channel } = await readBody(c, challengeInput);
    // The sign-in screen may begin twice at once: the one code that was sent then answers both.
    if (phone && !codes.wasJustSent('second_factor', id)) {
      store.transaction(() => {
        const { code } = codes.issue({ purpose: 'second_factor', contact: id, accountId: userId });
        outbox.send(secondFactorMessage(phone, code, channel));
      });
    }
    const challenge = challenges.begin('second_factor', id);
    return c.json({ id: challenge.id, type, expires_at: Math.floor(challenge.expiresAt / 1000) });
  });

  app.post('/:id/verify', async (c) => {
    const { userId, sessionId } = await readSession(c, accounts);
    const factor = requireFactor(userId, c.req.param('id'));
    const { challenge_id, code } = await readBody(c, verifyInput);
    if (challenges.find('second_factor', challenge_id)?.subject !== factor.id) {
      throw new AuthError(422, 'mfa_challenge_expired', 'MFA challenge has expired, verify against another challenge');
    }
    const wait = wrongCodes.take(userId);
    if (wait) throw new TooManyTries(wait, 'over_request_rate_limit');
    const spent = spendCode(factor, code);
    if (!spent) throw new AuthError(422, 'mfa_verification_failed', 'Invalid MFA code entered');
    wrongCodes.giveBack(userId);
    challenges.end(challenge_id);
    factors.markVerified(factor.id, spent.step);
    return c.json(await accounts.raiseSession(sessionId, factor.type === 'totp' ? 'totp' : 'mfa/phone'));
  });

  app.delete('/:id', async (c) => {
    const { userId } = await readFullSession(c, accounts);
    const { id } = requireFactor(userId, c.req.param('id'));
    factors.remove(id);
    if (!factors.list(userId).some(({ status }) => status === 'verified')) accounts.lowerSessions(userId);
    return c.json({ id });
  });

  return app;
};

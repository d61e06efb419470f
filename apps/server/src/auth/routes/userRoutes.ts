import { HOUR_MS, MINUTE_MS } from '@quorvelane/domain/durations';
import { Hono } from 'hono';
import { z } from 'zod';
import { bearerToken } from '../../http/bearerToken.ts';
import { makePace } from '../../limits/makePace.ts';
import { isBanned } from '../../operators/isBanned.ts';
import type { Services } from '../../services.ts';
import { AuthError, TooManyTries } from '../AuthError.ts';
import { accountAsker } from '../accountAsker.ts';
import type { Account, Session } from '../accounts.ts';
import { changeWaysIn } from '../changeWaysIn.ts';
import { isAppleRelay, readEmail, readPhone } from '../contacts.ts';
import { isTaken } from '../deletion/emptyAccounts.ts';
import { emailChangesOf } from '../emailChanges.ts';
import { identitiesOf } from '../identities.ts';
import { contactTakenMessage, emailChangeMessage, phoneChangeMessage } from '../messages.ts';
import { oneTimeCodesOf } from '../oneTimeCodes.ts';
import { sendCodes } from '../sendCodes.ts';
import { isRecovering } from '../sessions.ts';
import { metadataInput, userMetadataOf } from '../userMetadata.ts';
import { hasOwnPassword } from '../userOf.ts';
import { type PasswordCheck, readBody, readFullSession, readSession, remoteAddress } from './request.ts';

/** Hashing one takes a third of a second of processor time. */
const NEW_PASSWORDS_PER_HOUR = 20;

/**
 * Whether the application now gives the account the password with which it was opened (see `toKeep` in oneTimeCodes.ts):
 * that is no change to be reported.
 */
const isOpening = ({ password_hash, created_at }: Account, { amr }: Session): boolean =>
  !password_hash && amr.some(({ method }) => method === 'otp') && Date.now() - Date.parse(created_at) < MINUTE_MS;

const withoutPkce = { code_challenge: z.null().optional(), code_challenge_method: z.null().optional() };
// Strict, and one at a time: a change that is not made here must not look as if it had been.
const userInput = z.union([
  z.strictObject({ password: z.string(), current_password: z.string().optional(), ...withoutPkce }),
  z.strictObject({ email: z.string(), ...withoutPkce }),
  z.strictObject({ phone: z.string(), ...withoutPkce }),
  z.strictObject({ data: metadataInput, ...withoutPkce }),
]);
const scopeInput = z.enum(['global', 'local', 'others']).default('global');

/** What the holder of a session does with it and with the account. */
export const makeUserRoutes = (services: Services, checkPassword: PasswordCheck) => {
  const { accounts, outbox, rows, store } = services;
  const codes = oneTimeCodesOf(store);
  const newPasswords = makePace('new passwords', NEW_PASSWORDS_PER_HOUR, HOUR_MS / NEW_PASSWORDS_PER_HOUR);
  const emailChanges = emailChangesOf(store);
  const identities = identitiesOf(store);

  const refuseSame = () => {
    throw new AuthError(422, 'same_password', 'New password should be different from the old password.');
  };

  /** Sends a code to both addresses. Asked again for the same change, only to those that have not confirmed it yet. */
  const requestEmail = async (account: Account, email: string, address: string) => {
    if (email === account.email) return;
    const known = emailChanges.find(account.id);
    const change = {
      account_id: account.id,
      email,
      is_old_confirmed: account.email && account.email_confirmed_at ? 0 : 1,
      is_new_confirmed: 0,
      ...(known?.email === email ? known : {}),
      created_at: Date.now(),
    } as const;
    const send = (to: string) => {
      const asker = accountAsker(services, account.id, address, to);
      const issued = codes.issue({ purpose: 'email_change', contact: to, asker, accountId: account.id });
      // With a code that nobody gets: else the answers to guesses would tell that there is another account.
      const isForeign = to === email && isTaken(services, { email });
      outbox.send(isForeign ? contactTakenMessage({ email }) : emailChangeMessage(to, email, issued.code));
      return issued;
    };
    try {
      await sendCodes(services, { email }, () => {
        emailChanges.write(change);
        const toOld = account.email && !change.is_old_confirmed ? send(account.email) : undefined;
        return [toOld, change.is_new_confirmed ? undefined : send(email)];
      });
    } catch (error) {
      // The account's page would wait for codes that never left.
      if (known) emailChanges.write(known);
      else emailChanges.remove(account.id);
      throw error;
    }
  };

  const requestPhone = async (account: Account, phone: string, address: string) => {
    if (phone === account.phone) return;
    await sendCodes(services, { phone }, () => {
      const asker = accountAsker(services, account.id, address, phone);
      const issued = codes.issue({ purpose: 'phone_change', contact: phone, asker, accountId: account.id });
      outbox.send(
        isTaken(services, { phone }) ? contactTakenMessage({ phone }) : phoneChangeMessage(phone, issued.code),
      );
      return [issued];
    });
  };

  const app = new Hono();

  app.post('/logout', async (c) => {
    const claims = await accounts.readAccessToken(bearerToken(c.req.raw.headers) ?? '');
    if (claims && isBanned(rows, claims.sub)) {
      // Otherwise the session would go on when the ban is lifted, though its user has left that device.
      accounts.endSession(claims.session_id);
      return c.body(null, 204);
    }
    const { userId, sessionId } = await readSession(c, accounts);
    const scope = scopeInput.safeParse(c.req.query('scope'));
    if (!scope.success) throw new AuthError(400, 'validation_failed', 'Unsupported logout scope');
    if (scope.data !== 'others') accounts.endSession(sessionId);
    if (scope.data !== 'local') accounts.endSessions(userId, { except: sessionId });
    return c.body(null, 204);
  });

  app.get('/user', async (c) => {
    const { userId } = await readSession(c, accounts);
    return c.json(accounts.describe(accounts.requireAccount(userId)));
  });

  app.put('/user', async (c) => {
    const session = await readFullSession(c, accounts);
    const input = await readBody(c, userInput);
    const account = accounts.requireAccount(session.userId);
    if ('email' in input) await requestEmail(account, readEmail(input.email), remoteAddress(c, services));
    else if ('phone' in input) await requestPhone(account, readPhone(input.phone), remoteAddress(c, services));
    else if ('data' in input) userMetadataOf(store).merge(account.id, input.data);
    else {
      // By session: a thief in the account must not keep its owner from this, which shuts them out.
      const { sessionId } = session;
      const wait = newPasswords.take(sessionId);
      if (wait) throw new TooManyTries(wait, 'over_request_rate_limit');
      const { password, current_password } = input;
      if (isRecovering(session)) {
        if (account.password_hash && (await accounts.hasPassword(account, password, { key: sessionId }))) refuseSame();
      } else if (hasOwnPassword(account)) {
        if (!current_password) {
          throw new AuthError(400, 'current_password_required', 'Current password required when setting new password.');
        }
        if (!(await checkPassword(c, account, account.id, current_password, session))) {
          throw new AuthError(400, 'current_password_invalid', 'The current password is wrong.');
        }
        if (password === current_password) refuseSame();
      }
      const isReported = !isOpening(account, session);
      const judge = () => {
        // Hashing takes a while: whoever has been shut out by another new password meanwhile must not replace it.
        accounts.demandOpen(sessionId);
        if (isReported) changeWaysIn(services, account.id, 'password', () => {});
      };
      await accounts.setPassword(account.id, password, { keepSession: sessionId, judge });
    }
    return c.json(accounts.describe(accounts.requireAccount(account.id)));
  });

  app.delete('/user/identities/:id', async (c) => {
    const { userId } = await readFullSession(c, accounts);
    const account = accounts.requireAccount(userId);
    const identity = accounts.describe(account).identities.find(({ identity_id }) => identity_id === c.req.param('id'));
    if (!identity) throw new AuthError(404, 'identity_not_found', "User doesn't have this identity");
    if (identity.provider === 'email') {
      throw new AuthError(422, 'email_conflict_identity_not_deletable', 'The email identity cannot be unlinked');
    }
    // Whoever reads the account's messages can sign in by code.
    const typedEmail = account.email && !isAppleRelay(account.email);
    const ways = [typedEmail, account.phone, ...identities.list(userId)].filter(Boolean).length;
    if (ways < 2) {
      throw new AuthError(422, 'single_identity_not_deletable', 'User must have at least 1 identity after unlinking');
    }
    if (identity.provider === 'phone') {
      changeWaysIn(services, userId, 'phone', () => accounts.removeContact(userId, 'phone'));
    } else changeWaysIn(services, userId, 'identity', () => identities.remove(identity.identity_id));
    return c.json({});
  });

  return app;
};

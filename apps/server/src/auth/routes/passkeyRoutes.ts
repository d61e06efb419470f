/*
 * Serves the passkeys of an account over HTTP: listing, adding, renaming and removing them, and
 * signing in with one. Adding and signing in take two requests each: the first stores a challenge
 * and answers with its id and the options, the second sends that id back with the credential. The
 * id is also what `asked` gets in both requests, so the client has nothing else to carry. The
 * routes that manage passkeys begin with a full session, while the two for signing in need none
 * and end by starting one.
 */
import { Hono } from 'hono';
import { z } from 'zod';
import type { Services } from '../../services.ts';
import type { PhoneAppSigners } from '../../website/phoneAppRoutes.ts';
import { AuthError, type AuthErrorCode } from '../AuthError.ts';
import { challengesOf } from '../challenges.ts';
import { changeWaysIn } from '../changeWaysIn.ts';
import { checkPasskey, makeAsker, newCredential, readNewPasskey, usedCredential } from '../passkeys/credentials.ts';
import { creationOptions, requestOptions } from '../passkeys/options.ts';
import { type Passkey, passkeysOf } from '../passkeys/passkeys.ts';
import { answerError } from './answerError.ts';
import { readBody, readFullSession } from './request.ts';

const registration = z.object({ challenge_id: z.string(), credential: newCredential });
const authentication = z.object({ challenge_id: z.string(), credential: usedCredential });
/**
 * Trimming comes before the length checks, so a name of three spaces counts as empty and is
 * refused, and 100 characters with a space after them pass.
 */
const nameInput = z.object({ friendly_name: z.string().trim().min(1).max(100) });

/** The application shows these messages as they stand, and a sentence of its own where there is none. */
const MESSAGES: Partial<Record<AuthErrorCode, string>> = {
  insufficient_aal: 'يتطلب هذا الإجراء التحقق بخطوتين أولاً',
  session_revoked: 'انتهت صلاحية الجلسة. يرجى تسجيل الدخول مجددًا.',
  session_not_found: 'انتهت صلاحية الجلسة. يرجى تسجيل الدخول مجددًا.',
  user_banned: 'تم حظر هذا الحساب. للاستفسار تواصل مع الدعم الفنّي',
  webauthn_challenge_expired: 'انتهت مهلة العملية. يرجى المحاولة مرة أخرى.',
  webauthn_credential_exists: 'مفتاح المرور هذا مسجّل بالفعل',
  webauthn_credential_not_found: 'مفتاح المرور هذا غير مسجّل في أي حساب. يرجى تسجيل الدخول بطريقة أخرى.',
};

/**
 * A passkey that was never used has null here; as undefined, JSON leaves the key out of the
 * answer.
 */
const recordOf = ({ id, friendlyName, createdAt, lastUsedAt }: Passkey) => ({
  id,
  friendly_name: friendlyName,
  created_at: createdAt,
  last_used_at: lastUsedAt ?? undefined,
});

const notFound = () => new AuthError(404, 'webauthn_credential_not_found', 'Passkey not found');

export const makePasskeyRoutes = (services: Services, signers?: PhoneAppSigners) => {
  const { accounts, store } = services;
  const asked = makeAsker(services, signers);
  const passkeys = passkeysOf(store);
  const challenges = challengesOf(store);

  /** Each challenge takes one answer, right or wrong. */
  const endChallenge = (purpose: 'passkey_sign_in' | 'passkey_registration', id: string) => {
    // The purpose is part of the lookup, so an id handed out for signing in can't complete a
    // registration.
    const challenge = challenges.find(purpose, id);
    if (!challenge) throw new AuthError(400, 'webauthn_challenge_expired', 'The challenge has expired');
    // Ended before the caller looks at the credential: after a failed check, the client has to ask
    // for new options.
    challenges.end(id);
    return challenge;
  };

  const app = new Hono();

  app.onError((error, c) => answerError(error, c, ({ code }) => MESSAGES[code]));

  app.get('/', async (c) => {
    const { userId } = await readFullSession(c, accounts);
    return c.json(passkeys.list(userId).map(recordOf));
  });

  app.post('/registration/options', async (c) => {
    const { userId } = await readFullSession(c, accounts);
    // The challenge remembers who asked, and the verify route compares that with its own session.
    const { id: challenge } = challenges.begin('passkey_registration', userId);
    const known = passkeys.list(userId).map(({ credentialId }) => credentialId);
    return c.json({
      challenge_id: challenge,
      options: creationOptions(asked(challenge), accounts.requireAccount(userId), known),
    });
  });

  app.post('/registration/verify', async (c) => {
    const { userId } = await readFullSession(c, accounts);
    const { challenge_id, credential } = await readBody(c, registration);
    if (endChallenge('passkey_registration', challenge_id).subject !== userId) throw notFound();
    const passkey = readNewPasskey(credential, asked(challenge_id));
    // The search takes no user id, so a passkey held by another account is refused as well.
    if (passkeys.find(passkey.credentialId)) {
      throw new AuthError(422, 'webauthn_credential_exists', 'The passkey is already registered');
    }
    const add = () => passkeys.add(userId, passkey);
    return c.json(recordOf(changeWaysIn(services, userId, 'passkey', add, { isFurther: true })));
  });

  app.patch('/:id', async (c) => {
    const { userId } = await readFullSession(c, accounts);
    const { friendly_name } = await readBody(c, nameInput);
    const id = c.req.param('id');
    // Looked up together with the user id: somebody else's passkey gets the same 404 as one that
    // doesn't exist.
    if (!passkeys.rename(userId, id, friendly_name)) throw notFound();
    return c.json(
      passkeys
        .list(userId)
        .filter((passkey) => passkey.id === id)
        .map(recordOf)[0],
    );
  });

  app.delete('/:id', async (c) => {
    const { userId } = await readFullSession(c, accounts);
    const remove = () => {
      if (!passkeys.remove(userId, c.req.param('id'))) throw notFound();
    };
    changeWaysIn(services, userId, 'passkey', remove);
    return c.body(null, 204);
  });

  app.post('/authentication/options', (c) => {
    // No subject is stored, as nobody is known yet: the account comes from the passkey that
    // answers.
    const { id: challenge } = challenges.begin('passkey_sign_in');
    return c.json({ challenge_id: challenge, options: requestOptions(asked(challenge)) });
  });

  app.post('/authentication/verify', async (c) => {
    const { challenge_id, credential } = await readBody(c, authentication);
    endChallenge('passkey_sign_in', challenge_id);
    const passkey = passkeys.find(credential.id);
    if (!passkey) throw notFound();
    // The check runs first, as an argument: if it throws, no use is noted and no session starts.
    passkeys.noteUse(passkey.id, checkPasskey(credential, asked(challenge_id), passkey));
    return c.json(await accounts.startSession(accounts.requireAccount(passkey.accountId), 'passkey'));
  });

  return app;
};

/*
 * Plays a browser or phone application that registers a passkey and signs in with it, over plain
 * HTTP against a running test server. Registration and sign-in both fetch a challenge first and
 * then send back the authenticator's answer to it. An answer can be forged in chosen parts, which
 * shows that the server checks each of them. Refusals are told apart by the code in the JSON body,
 * not by the status.
 */
import { generateKeyPairSync } from 'node:crypto';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Forgery, makeAuthenticator } from '../../test/makeAuthenticator.ts';
import { startTestServer, type TestServer } from '../../test/startTestServer.ts';

/** The application for Android, as its certificate names it. */
const APP = `android:apk-key-hash:${Buffer.alloc(32, 0xa1).toString('base64url')}`;

let server: TestServer;
beforeAll(async () => {
  // The same 32 bytes as in APP, written as hex pairs with colons. The two must agree, or the last
  // sign-in from the application would be refused.
  server = await startTestServer({ phoneAppSigners: { androidCertificates: [Array(32).fill('A1').join(':')] } });
});
afterAll(() => server.stop());

const post = async (path: string, body: unknown, token?: string) => {
  const response = await fetch(`${server.url}/auth/v1/passkeys${path}`, {
    method: 'POST',
    headers: { 'content-type': 'application/json', ...(token && { authorization: `Bearer ${token}` }) },
    body: JSON.stringify(body),
  });
  return response.json();
};

/** Registers a passkey, and gives a way to sign in with it; a refusal gives its code. */
const makePasskey = async (token: string) => {
  const authenticator = makeAuthenticator(server.url);
  const { challenge_id } = await post('/registration/options', {}, token);
  const credential = authenticator.create(challenge_id);
  expect(await post('/registration/verify', { challenge_id, credential }, token)).toHaveProperty('friendly_name');

  return async (forgery?: Forgery): Promise<string> => {
    // A fresh challenge for every attempt lets the forgeries run at the same time without spending
    // one another's.
    const { challenge_id: challenge } = await post('/authentication/options', {});
    const answer = { challenge_id: challenge, credential: authenticator.get(challenge, forgery) };
    const { code, user } = await post('/authentication/verify', answer);
    return code ?? user.id;
  };
};

it('refuses every forged answer, and still takes the right one', async () => {
  const person = await server.makePerson();
  const signIn = await makePasskey(await person.accessToken());
  // Each differs from a right answer in one respect. For the other application, oaGi in place of
  // oaGh turns the third byte of the hash from A1 into A2. Flags of 0x01 say that somebody was
  // present, without the bit 0x04 for a checked owner.
  const forgeries: Record<string, Forgery> = {
    'another page': { origin: 'https://evil.example' },
    'another application': { origin: APP.replace('oaGh', 'oaGi') },
    'another relying party': { relyingParty: 'evil.example' },
    'an owner who was not checked': { flags: 0x01 },
    'a copy of the authenticator': { signCount: 7 },
    'an old challenge': { challenge: 'c29tZXRoaW5nIG9sZA' },
    'an answer to a registration': { type: 'webauthn.create' },
    'another key': { key: generateKeyPairSync('ec', { namedCurve: 'P-256' }).privateKey },
  };
  const results = await Promise.all(
    Object.entries(forgeries).map(async ([name, forgery]) => [name, await signIn(forgery)]),
  );
  // Each forgery keeps its name in the result, so a failure tells which one got through: it would
  // show a user id in place of the code.
  expect(results).toEqual(Object.keys(forgeries).map((name) => [name, 'webauthn_verification_failed']));
  expect(await signIn()).toBe(person.userId);
  // The counter has to rise from one sign-in to the next: 7 was refused above as the mark of a
  // copy, while 9 is taken. This also proves that the application's origin is accepted beside that
  // of the website.
  expect(await signIn({ origin: APP, signCount: 9 })).toBe(person.userId);
});

it('says in Arabic why a passkey is refused, since the application shows it as it stands', async () => {
  const { challenge_id } = await post('/authentication/options', {});
  // This authenticator was never registered, so the challenge is genuine and the credential alone
  // is unknown. The pattern matches a single character of the Arabic block.
  const credential = makeAuthenticator(server.url).get(challenge_id);
  const refusal = await post('/authentication/verify', { challenge_id, credential });
  expect(refusal).toEqual({ code: 'webauthn_credential_not_found', message: expect.stringMatching(/[؀-ۿ]/) });
});

it('adds passkeys only for somebody who is signed in', async () => {
  // Without a token no authorization header is sent at all. The comparison is with the whole
  // answer, so no challenge may come along with the refusal.
  expect(await post('/registration/options', {})).toEqual({ code: 'no_authorization' });
});

import { type Browser, chromium, type Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { startTestServer, type TestServer } from '../apps/server/src/test/startTestServer.ts';
import { addAuthenticator } from './support/addAuthenticator.ts';
import { browserOptions } from './support/launchBrowser.ts';

let server: TestServer;
let browser: Browser;
beforeAll(async () => {
  server = await startTestServer();
  browser = await chromium.launch(browserOptions);
});
afterAll(async () => {
  await browser.close();
  await server.stop();
});

const call = async (method: string, path: string, { token, body }: { token?: string; body?: unknown } = {}) => {
  const response = await fetch(`${server.url}/auth/v1/passkeys${path}`, {
    method,
    headers: { 'content-type': 'application/json', ...(token && { authorization: `Bearer ${token}` }) },
    body: body === undefined ? undefined : JSON.stringify(body),
  });
  const text = await response.text();
  return { status: response.status, answer: text ? JSON.parse(text) : undefined };
};

/** A page of the server with an authenticator that knows its owner. */
const openPage = async () => {
  const page = await browser.newPage();
  await addAuthenticator(page);
  await page.goto(`${server.url}/auth/v1/.well-known/jwks.json`);
  return page;
};

/** What the browser's own passkey service answers to the server's options. */
const create = (page: Page, options: PublicKeyCredentialCreationOptionsJSON) =>
  page.evaluate(async (json) => {
    const publicKey = PublicKeyCredential.parseCreationOptionsFromJSON(json);
    return ((await navigator.credentials.create({ publicKey })) as PublicKeyCredential).toJSON();
  }, options);
const get = (page: Page, options: PublicKeyCredentialRequestOptionsJSON) =>
  page.evaluate(async (json) => {
    const publicKey = PublicKeyCredential.parseRequestOptionsFromJSON(json);
    return ((await navigator.credentials.get({ publicKey })) as PublicKeyCredential).toJSON();
  }, options);

it('registers a passkey of a real browser, signs in with it, and forgets it', async () => {
  const person = await server.makePerson();
  const token = await person.accessToken();
  const page = await openPage();

  const creation = (await call('POST', '/registration/options', { token })).answer;
  const created = await create(page, creation.options);
  const body = { challenge_id: creation.challenge_id, credential: created };
  const { status, answer: passkey } = await call('POST', '/registration/verify', { token, body });
  expect(status).toBe(200);
  expect((await call('POST', '/registration/verify', { token, body })).answer.code).toBe('webauthn_challenge_expired');
  await call('PATCH', `/${passkey.id}`, { token, body: { friendly_name: 'حاسوبي' } });
  expect((await call('GET', '', { token })).answer).toMatchObject([{ id: passkey.id, friendly_name: 'حاسوبي' }]);

  const signIn = async () => {
    const { answer } = await call('POST', '/authentication/options', { body: {} });
    const credential = await get(page, answer.options);
    return (await call('POST', '/authentication/verify', { body: { challenge_id: answer.challenge_id, credential } }))
      .answer;
  };
  expect((await signIn()).user.id).toBe(person.userId);
  const session = await signIn();
  expect((await person.auth.setSession(session)).data.user?.id).toBe(person.userId);

  expect((await call('DELETE', `/${passkey.id}`, { token })).status).toBe(204);
  expect(await signIn()).toEqual({
    code: 'webauthn_credential_not_found',
    message: 'مفتاح المرور هذا غير مسجّل في أي حساب. يرجى تسجيل الدخول بطريقة أخرى.',
  });
});

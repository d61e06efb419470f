import { createHash, generateKeyPairSync, type KeyObject, randomBytes, sign } from 'node:crypto';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { startTestServer, type TestPerson, type TestServer } from '../../test/startTestServer.ts';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.stop());

const call = async (method: string, path: string, { token, body }: { token?: string; body?: unknown } = {}) => {
  const response = await fetch(`${server.url}/auth/v1/passkeys${path}`, {
    method,
    headers: { 'content-type': 'application/json', ...(token && { authorization: `Bearer ${token}` }) },
    body: body === undefined ? undefined : JSON.stringify(body),
  });
  const text = await response.text();
  return { status: response.status, answer: text ? JSON.parse(text) : undefined };
};

type Forgery = {
  origin?: string;
  relyingParty?: string;
  flags?: number;
  signCount?: number;
  challenge?: string;
  type?: string;
  key?: KeyObject;
};

const cborBytes = (bytes: Buffer) => Buffer.concat([Buffer.from([0x58, bytes.length]), bytes]);
const cborText = (text: string) => Buffer.concat([Buffer.from([0x60 + text.length]), Buffer.from(text)]);
const base64url = (data: Buffer | string) => Buffer.from(data).toString('base64url');

/** An authenticator that lies as it is told. */
const makeForger = async (person: TestPerson) => {
  const keys = generateKeyPairSync('ec', { namedCurve: 'P-256' });
  const { x = '', y = '' } = keys.publicKey.export({ format: 'jwk' });
  const id = randomBytes(16);
  const publicKey = Buffer.concat([
    Buffer.from([0xa5, 0x01, 0x02, 0x03, 0x26, 0x20, 0x01, 0x21]),
    cborBytes(Buffer.from(x, 'base64url')),
    Buffer.from([0x22]),
    cborBytes(Buffer.from(y, 'base64url')),
  ]);

  const clientData = (challenge: string, type: string, origin = server.url) =>
    Buffer.from(JSON.stringify({ type, challenge, origin }));
  const authenticatorData = (
    { relyingParty = 'localhost', flags = 0x05, signCount = 0 }: Forgery,
    rest = Buffer.alloc(0),
  ) => {
    const head = Buffer.alloc(5);
    head.writeUInt8(flags);
    head.writeUInt32BE(signCount, 1);
    return Buffer.concat([createHash('sha256').update(relyingParty).digest(), head, rest]);
  };

  const token = await person.accessToken();
  const { challenge_id } = (await call('POST', '/registration/options', { token })).answer;
  const attested = Buffer.concat([Buffer.alloc(16), Buffer.from([0, id.length]), id, publicKey]);
  const attestationObject = Buffer.concat([
    Buffer.from([0xa3]),
    ...[cborText('fmt'), cborText('none'), cborText('attStmt'), Buffer.from([0xa0]), cborText('authData')],
    cborBytes(authenticatorData({ flags: 0x45, signCount: 7 }, attested)),
  ]);
  const response = {
    clientDataJSON: base64url(clientData(challenge_id, 'webauthn.create')),
    attestationObject: base64url(attestationObject),
  };
  const registered = await call('POST', '/registration/verify', {
    token,
    body: { challenge_id, credential: { response } },
  });
  expect(registered.status).toBe(200);

  return async (forgery: Forgery): Promise<string> => {
    const { answer } = await call('POST', '/authentication/options', { body: {} });
    const json = clientData(forgery.challenge ?? answer.challenge_id, forgery.type ?? 'webauthn.get', forgery.origin);
    const data = authenticatorData({ signCount: 8, ...forgery });
    const signed = Buffer.concat([data, createHash('sha256').update(json).digest()]);
    const credential = {
      id: base64url(id),
      response: {
        clientDataJSON: base64url(json),
        authenticatorData: base64url(data),
        signature: base64url(sign('sha256', signed, forgery.key ?? keys.privateKey)),
      },
    };
    const { answer: result } = await call('POST', '/authentication/verify', {
      body: { challenge_id: answer.challenge_id, credential },
    });
    return result.code ?? result.user.id;
  };
};

it('refuses every forged answer, and still takes the right one', async () => {
  const person = await server.makePerson();
  const signIn = await makeForger(person);
  const forgeries: Record<string, Forgery> = {
    'another page': { origin: 'https://evil.example' },
    'another relying party': { relyingParty: 'evil.example' },
    'an owner who was not checked': { flags: 0x01 },
    'a copy of the authenticator': { signCount: 7 },
    'an old challenge': { challenge: base64url(randomBytes(32)) },
    'an answer to a registration': { type: 'webauthn.create' },
    'another key': { key: generateKeyPairSync('ec', { namedCurve: 'P-256' }).privateKey },
  };
  const results = await Promise.all(
    Object.entries(forgeries).map(async ([name, forgery]) => [name, await signIn(forgery)]),
  );
  expect(results).toEqual(Object.keys(forgeries).map((name) => [name, 'webauthn_verification_failed']));
  expect(await signIn({})).toBe(person.userId);
});

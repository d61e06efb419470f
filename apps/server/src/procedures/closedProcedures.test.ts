import { afterAll, beforeAll, expect, it } from 'vitest';
import type { ZodObject } from 'zod';
import { appRouter } from '../router.ts';
import { type FilledClinic, makeFilledClinic } from '../test/makeFilledClinic.ts';
import { startTestServer, type TestServer } from '../test/startTestServer.ts';

/** For everybody, also without a session. */
const OPEN = [
  'publicAlerts.list',
  // The device that wants to be signed in proves itself by the claim that it made.
  'deviceLink.createRequest',
  'deviceLink.rotateRequestCode',
  'deviceLink.scanInvite',
  'deviceLink.poll',
  'deviceLink.armOtpCapture',
  'deviceLink.complete',
  'deviceLink.cancelRequest',
];

type Procedure = { _def: { type: string; inputs: ZodObject[] } };
const procedures = Object.entries(appRouter._def.procedures as unknown as Record<string, Procedure>).map(
  ([path, { _def }]) => ({
    path,
    isQuery: _def.type === 'query',
    isClinics: _def.inputs.some((input) => 'organizationId' in (input.shape ?? {})),
  }),
);

let server: TestServer;
let clinic: FilledClinic;
let other: FilledClinic;
beforeAll(async () => {
  server = await startTestServer();
  clinic = await makeFilledClinic(server);
  other = await makeFilledClinic(server);
});
afterAll(() => server.stop());

const call = async (path: string, isQuery: boolean, token?: string) => {
  const input = JSON.stringify({ json: { organizationId: clinic.organizationId } });
  const response = await fetch(`${server.url}/trpc/${path}${isQuery ? `?input=${encodeURIComponent(input)}` : ''}`, {
    method: isQuery ? 'GET' : 'POST',
    headers: { 'content-type': 'application/json', ...(token && { authorization: `Bearer ${token}` }) },
    body: isQuery ? undefined : input,
  });
  return response.status;
};

it.each(procedures.filter(({ path }) => !OPEN.includes(path)))(
  '$path is closed to whoever is not signed in, or not with a genuine token',
  async ({ path, isQuery }) => {
    const [head, body, signature] = (await clinic.members.owner.accessToken()).split('.') as [string, string, string];
    const claims = { ...JSON.parse(Buffer.from(body, 'base64url').toString()), exp: 9e9 };
    const forged = [head, Buffer.from(JSON.stringify(claims)).toString('base64url'), signature].join('.');
    for (const token of [undefined, 'x', forged]) expect(await call(path, isQuery, token)).toBe(401);
  },
);

it.each(procedures.filter(({ isClinics }) => isClinics))(
  '$path is closed to people of other clinics and to disabled members',
  async ({ path, isQuery }) => {
    for (const person of [other.members.owner, clinic.members.disabled]) {
      expect(await call(path, isQuery, await person.accessToken())).toBe(403);
    }
  },
);

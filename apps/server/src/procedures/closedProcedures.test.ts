/*
 * Asks a running server for every procedure of the app router over HTTP and looks only at the
 * status code, so it is access that is tested and not the answers. The cases are drawn from the
 * router itself: a procedure that is added there is covered without a change here, unless
 * `openProcedures` lists it. One server and two filled clinics are shared by all cases. The
 * platform cases change the first clinic's opening as they go.
 */
import { type PlatformCall, platformCallRule, requiresStepUp } from '@quorvelane/domain/platformPermissions';
import { afterAll, beforeAll, expect, it } from 'vitest';
import type { ZodObject } from 'zod';
import { clinicOpeningsOf } from '../onboarding/clinicOpenings.ts';
import { setPlatformOverride } from '../operators/platformGrants.ts';
import { appRouter } from '../router.ts';
import { type FilledClinic, makeFilledClinic } from '../test/makeFilledClinic.ts';
import { makeOperator, showFactor } from '../test/makeOperator.ts';
import { openProcedures } from '../test/openProcedures.ts';
import { startTestServer, type TestServer } from '../test/startTestServer.ts';

type Procedure = { _def: { type: string; inputs: ZodObject[] } };
/**
 * A procedure has one entry in `inputs` for each chained `.input()`, so the clinic's id may stand
 * in any of them. Inputs without a `shape` count as not naming a clinic.
 */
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
  // One input serves all procedures, with the clinic under both names that they use. For most it
  // is incomplete, which does no harm: the access checks run before a procedure's own input is
  // parsed, so a refusal comes as 401 or 403 and not as 400.
  const input = JSON.stringify({ json: { organizationId: clinic.organizationId, orgId: clinic.organizationId } });
  const response = await fetch(`${server.url}/trpc/${path}${isQuery ? `?input=${encodeURIComponent(input)}` : ''}`, {
    method: isQuery ? 'GET' : 'POST',
    headers: { 'content-type': 'application/json', ...(token && { authorization: `Bearer ${token}` }) },
    body: isQuery ? undefined : input,
  });
  return response.status;
};

it.each(procedures.filter(({ path }) => !openProcedures.includes(path)))(
  '$path is closed to whoever is not signed in, or not with a genuine token',
  async ({ path, isQuery }) => {
    const [head, body, signature] = (await clinic.members.owner.accessToken()).split('.') as [string, string, string];
    // The claims are changed but the old signature is kept. With `exp` far in the future, only the
    // signature can give this token away.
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

const PLATFORM = 'platform.';
/**
 * 'platform.admins.list' becomes 'admins.list', the name under which `platformCallRule` knows the
 * call.
 */
const platformCalls = procedures
  .filter(({ path }) => path.startsWith(PLATFORM))
  .map(({ path, isQuery }) => ({ path, isQuery, call: path.slice(PLATFORM.length) as PlatformCall }));

it.each(platformCalls)('$path is closed to members of clinics', async ({ path, isQuery }) => {
  expect(await call(path, isQuery, await clinic.members.owner.accessToken())).toBe(403);
});

it.each(platformCalls)(
  '$path is open to operators with its own right, and with a fresh second factor where it changes something',
  async ({ path, isQuery, call: name }) => {
    const { needs, clinic: namesClinic } = platformCallRule(name);
    // One right is enough: where a call lists several, `operator` lets in whoever holds any of
    // them.
    const [needed] = needs;
    const operator = await makeOperator(server, { roles: [], overrides: [{ ...needed, effect: 'allow' }] });
    const ask = async () => call(path, isQuery, await operator.accessToken());
    if (namesClinic) {
      expect(await ask(), 'for a clinic of somebody else').toBe(403);
      const openings = clinicOpeningsOf(server.services.store);
      // The clinic is shared by the cases but each makes a new operator, so the opening of an
      // earlier one has to go first.
      openings.forgetClinic(clinic.organizationId);
      openings.add({
        organization_id: clinic.organizationId,
        onboarded_by: operator.userId,
        created_by: clinic.members.owner.userId,
        opened_at: new Date().toISOString(),
      });
    }
    // With 400 and 404 the call got past the access checks and failed on its incomplete input.
    const PASSED = [200, 400, 404];
    expect(PASSED, 'with its right alone').toContain(await ask());

    await showFactor(server, operator, 6);
    // `operator` asks for a recent factor only for a mutation with exactly one right. Where a call
    // lists several, the middleware leaves that to the procedure.
    const isGuarded = !isQuery && needs.length === 1 && requiresStepUp(needed);
    expect(isGuarded ? [428] : PASSED, 'six minutes after the code').toContain(await ask());

    server.services.accounts.lowerSessions(operator.userId);
    expect(await ask(), 'when the factor is gone, whatever the token says').toBe(403);

    await showFactor(server, operator);
    // Another right is given before the needed one is taken, so that the refusal is about this
    // call and not about having no rights at all. The fresh factor above rules out the other
    // reason for a 403.
    setPlatformOverride(server.services, operator.userId, { on: 'insights', action: 'view', effect: 'allow' });
    setPlatformOverride(server.services, operator.userId, { ...needed, effect: null });
    expect(await ask(), 'without the right').toBe(403);
  },
);

/*
 * Stores a denial of `patients.view` for a member of a test clinic, resolves their rights anew and
 * reads them back: the doctor loses the right, the owner keeps it.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { startTestServer, type TestServer } from '../test/startTestServer.ts';
import { resolveRights } from './resolveRights.ts';
import { rightsOf } from './rightsOf.ts';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.stop());

it.each([
  ['doctor', false],
  ['owner', true],
])('with patients denied, a member who is %s sees them: %s', async (role, isAllowed) => {
  const { organizationId, members } = await server.makeClinic({ lina: [role] });
  const { store, rows } = server.services;
  const denial = { user_id: members.lina.userId, organization_id: organizationId, effect: 'deny' };
  store.transaction(() => {
    rows.write('permission_overrides', { id: randomUUID(), ...denial, on: 'patients', action: 'view' });
    // `rightsOf` reads the resolved rows, not the overrides, so without this call the denial would
    // change nothing.
    resolveRights(rows, members.lina.userId, organizationId);
  });
  expect(rightsOf(rows, members.lina.userId, organizationId)?.may('patients.view')).toBe(isAllowed);
});

/*
 * Makes people with platform roles for tests and lets them pass as having shown a second factor.
 * `showFactor` enrols a phone factor if there is none, writes the proof straight into the session
 * rows and has the client refresh its session. `makeOperator` grants roles and overrides first and
 * calls it last.
 */
import type { PlatformPermissionOverride, PlatformRole } from '@quorvelane/domain/platformPermissions';
import { factorsOf } from '../auth/secondFactors/factors.ts';
import { setPlatformOverride, setPlatformRoles } from '../operators/platformGrants.ts';
import type { TestPerson, TestServer } from './startTestServer.ts';

const MINUTE = 60;

type Options = { roles?: readonly PlatformRole[]; overrides?: readonly PlatformPermissionOverride[] };

/** Gives somebody a second factor, shown this many minutes ago in their session. */
export const showFactor = async ({ services }: TestServer, person: TestPerson, minutesAgo = 0): Promise<void> => {
  const { store } = services;
  const factors = factorsOf(store);
  if (factors.list(person.userId).length === 0) {
    const details = { account_id: person.userId, type: 'phone', friendly_name: null, secret: null } as const;
    factors.markVerified(factors.enroll({ ...details, phone: '963944000000' }));
  }
  // In whole seconds: with `minutesAgo` 10, the stamp lies 600 seconds back.
  const amr = [{ method: 'mfa/phone', timestamp: Math.floor(Date.now() / 1000) - minutesAgo * MINUTE }];
  store.sqlite
    .prepare("update sessions set aal = 'aal2', amr = ? where account_id = ?")
    .run(JSON.stringify(amr), person.userId);
  // Must follow the update, so that the session is renewed from the changed row.
  const { error } = await person.auth.refreshSession();
  if (error) throw error;
};

/** Somebody who runs the service, with a second factor just shown. */
export const makeOperator = async (
  server: TestServer,
  { roles = ['superadmin_owner'], overrides = [] }: Options = {},
): Promise<TestPerson> => {
  const person = await server.makePerson();
  setPlatformRoles(server.services, person.userId, roles);
  for (const override of overrides) setPlatformOverride(server.services, person.userId, override);
  await showFactor(server, person);
  return person;
};

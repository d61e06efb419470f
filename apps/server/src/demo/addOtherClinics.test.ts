/*
 * Runs addOtherClinics twice on one test server and checks what operators then find: people,
 * installed builds and clinics. The counts follow from the index rules and constants in
 * addOtherClinics, so a change there usually needs a change here. The operators are hired first,
 * because clinics, assignments and the ban refer to their accounts.
 */
import { afterAll, expect, it } from 'vitest';
import { clinicsInSight } from '../operators/clinicsInSight.ts';
import { newestClinics } from '../operators/findClinics.ts';
import { newestPeople } from '../operators/findPeople.ts';
import { operatorRightsOf } from '../operators/platformGrants.ts';
import { startTestServer } from '../test/startTestServer.ts';
import { countByVariant, countInstalls, lackingIn, readInstalls } from '../updates/installs.ts';
import { addOtherClinics } from './addOtherClinics.ts';
import { hireOperators, operatorEmails } from './hireOperators.ts';

const server = await startTestServer();
afterAll(() => server.stop());

it('gives operators all kinds of people and clinics to find, once, and tells nobody anything', async () => {
  const { services } = server;
  const { accounts, outbox, rows, store } = services;
  hireOperators(services);
  const now = new Date();
  // The second run must add nothing, or the exact counts below would double.
  for (const _ of ['a first start', 'a second one']) addOtherClinics(services, now);

  // The operators have accounts too and are left out, so that the 75 made-up people remain.
  const people = newestPeople(store).filter(({ email }) => !operatorEmails.includes(email ?? ''));
  expect(people).toHaveLength(75);
  expect(people.filter(({ isBanned }) => isBanned)).toHaveLength(1);
  expect(people.some(({ firstName, lastName }) => !firstName && !lastName)).toBe(true);
  expect(people.some(({ lastActivityAt }) => lastActivityAt === null)).toBe(true);
  // Somebody who never came has no last activity; now stands in, so the comparison still holds.
  expect(people.every(({ createdAt, lastActivityAt }) => createdAt <= (lastActivityAt ?? now) && createdAt < now)).toBe(
    true,
  );
  expect(people.filter(({ userId }) => accounts.requireAccount(userId).password_hash)).toEqual([]);

  const installs = readInstalls(services);
  const lagging = countByVariant(lackingIn(installs, 'replaced_weeks'));
  expect(Object.keys(lagging).sort()).toEqual(['android-play', 'android-standalone', 'ios', 'web']);
  // Fewer than half of the installs may lag behind.
  expect(countInstalls(installs)).toBeGreaterThan(2 * countInstalls(lackingIn(installs, 'replaced_weeks')));
  expect(installs.some(({ capabilities }) => !capabilities)).toBe(true);

  const inSightOf = (email?: string) => {
    const operator = operatorRightsOf(store, accounts.findAccount({ email: email ?? '' })?.id ?? '');
    return operator ? newestClinics(store, clinicsInSight(store, operator)) : [];
  };
  const [all, own] = operatorEmails.map(inSightOf);
  expect(all).toHaveLength(60);
  // The second operator sees just the clinics opened by that account: 4, 14, 24, 34, 44 and 54.
  expect(own).toHaveLength(6);
  const namesakes = all?.filter(({ city }) => city) ?? [];
  expect(new Set(namesakes.map(({ city, ownerName }) => `${city} ${ownerName}`)).size).toBe(2);
  // Banning person 33 also bans the one clinic that this person owns.
  expect(rows.find('organizations', {}).filter(({ banned_at }) => banned_at)).toHaveLength(1);
  expect(outbox.list()).toEqual([]);
});

/*
 * Drives `waitForSetupAbilities` with scripted answers and a made-up clock, so that no test really
 * waits. `wait` supplies defaults under which the first look succeeds; each case replaces one
 * source, and `time` tells how many milliseconds were slept.
 */
import { expect, it } from 'vitest';
import { type AbilityProviderSnapshot, waitForSetupAbilities } from './waitForSetupAbilities';

const nothing = { chairs: false, expenseCategories: false, services: false, editOwnHours: false };
const everything = { chairs: true, expenseCategories: true, services: true, editOwnHours: true };
const here: AbilityProviderSnapshot = { permissionOrgId: 'noor', grantedPermissions: 3, abilities: nothing };

/** A function that returns the answers one by one, and the last one from then on. */
const inTurn = <T>(answers: readonly T[]) => {
  // Shared by the calls of one returned function, so each poll moves one answer on until the last
  // one repeats.
  let looks = 0;
  return () => answers[Math.min(looks++, answers.length - 1)] as T;
};

const wait = async (given: {
  users?: (string | null)[];
  rows?: (number | Error)[];
  seen?: AbilityProviderSnapshot[];
}) => {
  let time = 0;
  const rows = inTurn(given.rows ?? [1]);
  const answer = await waitForSetupAbilities({
    organizationId: 'noor',
    currentUserId: inTurn(given.users ?? ['lina']),
    readPresence: async () => {
      const permissions = rows();
      if (permissions instanceof Error) throw permissions;
      return { permissions };
    },
    readProviders: inTurn(given.seen ?? [here]),
    timeoutMs: 1000,
    // `now` and `sleep` share `time`: with the default poll of 150 ms, a failed read and then 0
    // rows give 300.
    now: () => time,
    sleep: async (ms) => {
      time += ms;
    },
  });
  return { ...answer, time };
};

it.each([
  ['all is there', {}, 0],
  ["the clinic's rows come late", { rows: [new Error('closed'), 0, 1] }, 300],
  ['another clinic is still open', { seen: [{ ...here, permissionOrgId: 'yasmin' }, here] }, 150],
])('answers with what the member may do as soon as that is known: %s', async (_, given, time) => {
  expect(await wait(given)).toEqual({ ready: true, abilities: nothing, time });
});

// These run past the 1000 ms deadline, at 1050, and must yield `everything` although the snapshot
// says `nothing`.
it.each([
  ['nobody is signed in', { users: [null] }],
  ['no right arrives', { seen: [{ ...here, grantedPermissions: 0 }] }],
])('offers everything in the end when %s', async (_, given) => {
  expect(await wait(given)).toMatchObject({ ready: false, abilities: everything });
});

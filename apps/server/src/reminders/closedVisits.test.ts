import { randomUUID } from 'node:crypto';
import { DAY_MS, HOUR_MS } from '@quorvelane/domain/durations';
import { afterAll, expect, it } from 'vitest';
import { applyChange } from '../sync/applyChange.ts';
import { shortestTimes } from '../test/shortestTimes.ts';
import { startTestServer } from '../test/startTestServer.ts';

const server = await startTestServer();
afterAll(() => server.stop());

const inDays = (days: number, hours = 0) => new Date(Date.now() + days * DAY_MS + hours * HOUR_MS).toISOString();
const table = 'member_blocked_times';
const addedAt = (time: string) => ({ created_at: time, updated_at: time });

/** Returns what closes a day on which a hundred patients are booked. */
const makeClinic = async (closures: number, timesOf: (index: number) => { starts_at: string; ends_at: string }) => {
  const { services } = server;
  const { rows, store } = services;
  const { organizationId: organization_id } = await server.makeClinic({ rana: ['owner'] });
  const patient_profile_id = randomUUID();
  store.transaction(() => {
    for (let index = 1; index <= closures; index++) {
      const row = { organization_id, ...timesOf(index), ...addedAt(inDays(0)) };
      rows.write(table, { ...row, id: randomUUID() });
    }
    rows.write('patient_profiles', { id: patient_profile_id, organization_id, first_name: 'سامر' });
    for (let visit = 0; visit < 100; visit++) {
      const times = { starts_at: inDays(5), ends_at: inDays(5, 1), ...addedAt(inDays(-1)) };
      rows.write('patient_appointments', { id: randomUUID(), patient_profile_id, ...times });
    }
  });
  return () => {
    const row = { organization_id, starts_at: inDays(4), ends_at: inDays(6), ...addedAt(inDays(0)) };
    applyChange(services, null, { table, id: randomUUID(), row });
  };
};

it.each([
  ['years of absences', 5000, (day: number) => ({ starts_at: inDays(-day), ends_at: inDays(-day, 8) })],
  ['hundreds that were made up for the same day', 300, () => ({ starts_at: inDays(4), ends_at: inDays(6) })],
])('closes a day without holding up others for long after %s', async (_, count, timesOf) => {
  const works = { many: await makeClinic(count, timesOf), none: await makeClinic(0, timesOf) };
  const { many, none } = await shortestTimes(works);
  expect(many).toBeLessThan(20 * none);
});

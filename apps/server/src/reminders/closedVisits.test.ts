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

it('takes hardly longer to close a day after years of absences', async () => {
  const { services } = server;
  const { rows, store } = services;
  const makeClinic = async (absences: number) => {
    const { organizationId: organization_id } = await server.makeClinic({ rana: ['owner'] });
    const patient_profile_id = randomUUID();
    store.transaction(() => {
      for (let day = 1; day <= absences; day++) {
        const times = { starts_at: inDays(-day), ends_at: inDays(-day, 8), ...addedAt(inDays(-day)) };
        rows.write(table, { id: randomUUID(), organization_id, ...times });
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
  const { old, young } = await shortestTimes({ old: await makeClinic(5000), young: await makeClinic(0) });
  expect(old).toBeLessThan(10 * young);
});

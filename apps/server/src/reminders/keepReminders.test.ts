/*
 * Runs keepReminders on a store in a temporary folder, with a clock that the tests move, and
 * counts the clinic's log entries to see what was sent. Each test books a visit, lets minutes go
 * by with pass and reads the count. Failures come from a replaced outbox.send or from a getter on
 * the services.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setImmediate } from 'node:timers/promises';
import { MINUTE_MS } from '@quorvelane/domain/durations';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { makeServices, type Services } from '../services.ts';
import { keepReminders } from './keepReminders.ts';
import { reminderLog } from './reminderLog.ts';

let folder: string;
let services: Services;
beforeEach(() => {
  // setImmediate stays real: pass waits on it so that promises can settle while the clock stands
  // still.
  vi.useFakeTimers({ toFake: ['Date', 'setInterval', 'clearInterval'] });
  folder = mkdtempSync(join(tmpdir(), 'quorvelane-reminders-'));
  services = makeServices(folder, () => 'http://localhost');
  const { store, rows } = services;
  store.transaction(() => {
    rows.write('organizations', { id: 'clinic', name: 'عيادة الأمل' });
    rows.write('organization_preferences', { id: 'clinic', organization_id: 'clinic', reminders_enabled: 1 });
    rows.write('patient_profiles', {
      id: 'patient',
      organization_id: 'clinic',
      agreed_to_reminders_at: '2026-01-01T09:00:00.000Z',
    });
    rows.write('patient_phone_numbers', { id: 'phone', patient_profile_id: 'patient', value: '+963944120365' });
  });
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  services.store.close();
  rmSync(folder, { recursive: true });
});

const book = (id: string) =>
  services.store.transaction(() =>
    services.rows.write('patient_appointments', {
      id,
      patient_profile_id: 'patient',
      starts_at: new Date(Date.now() + 300 * MINUTE_MS).toISOString(),
      created_at: new Date(Date.now() - 10 * MINUTE_MS).toISOString(),
    }),
  );
/**
 * Each step is as long as the interval of keepReminders, so it fires one tick. The real turns
 * after it let that look finish: while one is running, a tick starts no other.
 */
const pass = async (minutes: number) => {
  for (let half = 0; half < minutes * 2; half++) {
    vi.advanceTimersByTime(MINUTE_MS / 2);
    for (let turn = 0; turn < 5; turn++) await setImmediate();
  }
};
const sent = () => reminderLog(services.store).count('clinic');

it('reminds within a minute of what is due, until it is ended', async () => {
  const end = keepReminders(services);
  book('first');
  await pass(1);
  expect(sent()).toBe(1);
  end();
  book('second');
  await pass(1);
  expect(sent()).toBe(1);
});

it('rests longer and longer while the disk is full, and loses no message', async () => {
  const reported = vi.spyOn(console, 'error').mockReturnValue();
  const { send } = services.outbox;
  services.outbox.send = () => {
    throw Object.assign(new Error('Full'), { code: 'SQLITE_FULL' });
  };
  const end = keepReminders(services);
  book('first');
  await pass(60);
  // Rests double from half a minute, so looks fall at 0.5, 1, 2, 4, 8, 16 and 32 minutes: seven in
  // the hour instead of 120.
  expect(reported.mock.calls.length).toBeLessThan(10);
  services.outbox.send = send;
  await pass(60);
  expect(sent()).toBe(1);
  end();
});

it('tells within five minutes what waited for the end of an outage', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  let isAway = true;
  const end = keepReminders({
    ...services,
    // A getter is read anew at each look, so the outage ends as soon as isAway changes.
    get carriers() {
      if (isAway) throw new Error('The gateway is away');
      return undefined;
    },
  });
  book('first');
  // Doubling without a cap would look at 32 and then at 64 minutes; the cap brings a look between
  // 40 and 45.
  await pass(40);
  isAway = false;
  await pass(5);
  expect(sent()).toBe(1);
  await end();
});

/*
 * Runs `sendReminders` against a local gateway whose answer each test sets, with a real store in a
 * temporary folder. `open` fills that store with one clinic, one patient and a visit that is due
 * at once, `look` runs one round at a shifted time, and `log` reads what the round left.
 * `gateway`, `folder` and `services` are shared and replaced for each test, so whoever calls
 * `open` a second time must `close` first.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { HOUR_MS, MINUTE_MS } from '@quorvelane/domain/durations';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { makeServices, type Services } from '../services.ts';
import { applyChange } from '../sync/applyChange.ts';
import { startGateway } from '../test/startGateway.ts';
import { appointmentChanges } from './appointmentChanges.ts';
import { keepReminders } from './keepReminders.ts';
import { reminderLog } from './reminderLog.ts';
import { sendReminders } from './sendReminders.ts';

const publicly = {
  origin: 'https://clinic.example',
  smtpUrl: 'smtp://127.0.0.1:1',
  mailFrom: 'clinic@mail.test',
  signUp: 'open',
} as const;

let gateway: Awaited<ReturnType<typeof startGateway>>;
let folder: string;
let services: Services;
const reported = vi.spyOn(console, 'error').mockReturnValue();

const open = (messagesUrl?: string) => {
  folder = mkdtempSync(join(tmpdir(), 'quorvelane-reminders-'));
  services = makeServices(folder, () => publicly.origin, undefined, { ...publicly, messagesUrl });
  const { store, rows } = services;
  // Ten minutes back, because a booking made just now would be held for two minutes before anybody
  // is told of it.
  const at = new Date(Date.now() - 10 * MINUTE_MS).toISOString();
  store.transaction(() => {
    rows.write('organizations', { id: 'clinic', name: 'عيادة الأمل', country: 'SY', timezone: 'Asia/Damascus' });
    rows.write('organization_preferences', { id: 'clinic', organization_id: 'clinic', reminders_enabled: 1 });
    const person = { first_name: 'سامر', gender: 'm', agreed_to_reminders_at: at };
    rows.write('patient_profiles', { id: 'patient', organization_id: 'clinic', ...person });
    rows.write('patient_phone_numbers', { id: 'phone', patient_profile_id: 'patient', value: '+963944120365' });
    const visit = { patient_profile_id: 'patient', starts_at: startsIn(5), created_at: at, updated_at: at };
    rows.write('patient_appointments', { id: 'visit', ...visit });
  });
};
const close = () => {
  services.store.close();
  rmSync(folder, { recursive: true });
};
/**
 * Cuts to the full hour: at 10:40 `startsIn(5)` gives 15:00. So the visit is at most five hours
 * ahead, and an expectation can compute the same string again.
 */
const startsIn = (hours: number) => new Date(Math.floor(Date.now() / HOUR_MS + hours) * HOUR_MS).toISOString();
const moveVisit = () => {
  const times = { starts_at: startsIn(7), updated_at: new Date().toISOString() };
  const row = { ...services.rows.read('patient_appointments', 'visit'), ...times };
  applyChange(services, null, { table: 'patient_appointments', id: 'visit', row });
};
const log = () => reminderLog(services.store).about('visit', 'patient');
/**
 * Only the time handed over moves on; the real clock, by which `moveVisit` stamps the row, stays.
 */
const look = (minutesLater = 0) => sendReminders(services, new Date(Date.now() + minutesLater * MINUTE_MS));

beforeEach(async () => {
  gateway = await startGateway();
  open(gateway.url);
});
afterEach(async () => {
  close();
  await gateway.stop();
  reported.mockClear();
});

it.each([
  [{ status: 200 }, { status: 'sent', channel: 'whatsapp', delivery_status: null }],
  [
    { status: 202, body: { delivery: 'delivered' } },
    { status: 'sent', delivery_status: 'delivered' },
  ],
  [
    { status: 200, body: { channel: 'sms' } },
    { status: 'sent', channel: 'sms', delivery_status: null },
  ],
  [{ status: 400 }, { status: 'failed', delivery_status: null }],
])('logs what the gateway says, once: %j', async (answer, entry) => {
  gateway.answer = () => answer;
  await look();
  // Whether logged as sent or as failed, the visit is settled: this look must add no second entry
  // and no second message.
  await look(1);
  expect(log()).toEqual([expect.objectContaining(entry)]);
  expect(gateway.messages).toEqual([
    {
      id: expect.any(String),
      channel: 'whatsapp',
      to: '+963944120365',
      text: expect.stringContaining('تذكير بموعدك في عيادة الأمل'),
      template: {
        name: 'quorvelane_appointment_reminders',
        language: 'ar',
        values: expect.objectContaining({ patientName: 'السيد سامر', clinic: 'عيادة الأمل' }),
      },
    },
  ]);
});

it('claims nothing while the gateway is away, and tells then what holds by then', async () => {
  gateway.answer = () => ({ status: 503 });
  // More often than one number gets messages in a day.
  for (let minute = 0; minute < 15; minute++) await expect(look(minute)).rejects.toThrow('answered 503');
  // Each try takes a place in the day's limit of the number and must give it back, or later looks
  // would have logged a skipped message here.
  expect(log()).toEqual([]);
  expect(new Set(gateway.messages.map(({ id }) => id)).size).toBe(1);

  // The reminder for the old start was never taken, so only the new start may be told once the
  // gateway answers.
  moveVisit();
  await expect(look(20)).rejects.toThrow('answered 503');
  gateway.answer = () => ({ status: 200 });
  await look(21);
  await look(22);
  expect(log()).toMatchObject([{ kind: 'change_notification', status: 'sent', starts_at: startsIn(7) }]);
  expect(appointmentChanges(services.store).of('visit')).toBeUndefined();
});

it('neither tries nor logs reminders where there is no gateway', async () => {
  close();
  open();
  moveVisit();
  // Only the interval is faked, so promises go on as usual while the minute passes at once.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  const end = keepReminders(services);
  vi.advanceTimersByTime(MINUTE_MS);
  await end();
  vi.useRealTimers();
  expect([log(), appointmentChanges(services.store).of('visit')]).toEqual([[], undefined]);
  expect(reported).not.toHaveBeenCalled();
});

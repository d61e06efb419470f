/*
 * Plays through what becomes of messages when a gateway accepts, refuses, fails or stays silent,
 * and checks both the requests it got and the reminder log. Each test starts with its own gateway
 * and store, holding one clinic, one patient and one visit; bookFor adds more patients. Time isn't
 * faked for the looks: a test hands sendReminders a later time instead, while rows keep the real
 * one. An answer can be a function that changes a visit, which puts that change in the middle of a
 * look.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { HOUR_MS, MINUTE_MS } from '@quorvelane/domain/durations';
import type { StoredRow } from '@quorvelane/domain/tables';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Unanswered } from '../outbox/parcel.ts';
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
/**
 * Set up once for all tests, so afterEach clears the calls but keeps the silence; the last test
 * relies on a count that starts at zero.
 */
const reported = vi.spyOn(console, 'error').mockReturnValue();

/**
 * Without a URL, the services have no gateway to send by, which is the case the last test needs.
 */
const open = (messagesUrl?: string) => {
  folder = mkdtempSync(join(tmpdir(), 'quorvelane-reminders-'));
  services = makeServices(folder, () => publicly.origin, undefined, { ...publicly, messagesUrl });
  const { store, rows } = services;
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
 * Rounds down to a full hour, so that two calls within the same hour agree. At 10:40, startsIn(5)
 * is 15:00, which is 4 hours and 20 minutes ahead: the visit is up to an hour nearer than the
 * number says.
 */
const startsIn = (hours: number) => new Date(Math.floor(Date.now() / HOUR_MS + hours) * HOUR_MS).toISOString();
const changeVisit = (values: Partial<StoredRow<'patient_appointments'>>, id = 'visit') => {
  // Goes through applyChange, not rows.write as the set-up does, because the tests need the
  // patient to be told of the change.
  const row = { ...services.rows.read('patient_appointments', id), ...values, updated_at: new Date().toISOString() };
  applyChange(services, null, { table: 'patient_appointments', id, row });
};
const moveVisit = () => changeVisit({ starts_at: startsIn(7) });
const log = () => reminderLog(services.store).about('visit', 'patient');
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
  // The second look has to find the logged entry and send nothing, even after a 400: a refusal of
  // that sort is final.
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
  // A look that fails must give back what it took from the daily limits. With twelve messages a
  // day for a number, the thirteenth look would otherwise be held back instead of failing with
  // 503.
  expect(log()).toEqual([]);
  // Every attempt carries the same id, so repeats can be told from new messages.
  expect(new Set(gateway.messages.map(({ id }) => id)).size).toBe(1);

  moveVisit();
  await expect(look(20)).rejects.toThrow('answered 503');
  gateway.answer = () => ({ status: 200 });
  await look(21);
  await look(22);
  // Nothing had reached the patient before the move, so one message with the new time replaces the
  // reminder, and the look at minute 22 adds none.
  expect(log()).toMatchObject([{ kind: 'change_notification', status: 'sent', starts_at: startsIn(7) }]);
  expect(appointmentChanges(services.store).of('visit', 'patient')).toBeUndefined();
});

it.each([
  ['while the message is on its way', 200, true],
  ['after a message that may have arrived though the gateway failed', 500, false],
])(
  'tells who reads of a cancellation that the visit stands again, when it is restored %s',
  async (_, status, isMeanwhile) => {
    await look();
    changeVisit({ status: 'cancelled' });
    // The first case restores the visit before the cancellation is logged. In the second, a 500 is
    // logged like a message that was sent and the look doesn't fail, unlike with a 503, after
    // which the log stays empty.
    gateway.answer = () => {
      if (isMeanwhile) changeVisit({ status: 'scheduled' });
      return { status };
    };
    await look(3);
    gateway.answer = () => ({ status: 200 });
    changeVisit({ status: 'scheduled' });
    await look(6);
    await look(9);
    // The newest comes first: reminder, cancellation, then the news that the visit stands.
    expect(log().map(({ kind }) => kind)).toEqual(['change_notification', 'cancellation', 'reminder']);
  },
);

/** Books a visit for each of these patients, whose numbers end with theirs; nearer ones are due first. */
const bookFor = (patients: readonly number[], hours: number) => {
  const { store, rows } = services;
  const visit = rows.read('patient_appointments', 'visit');
  const patient = rows.read('patient_profiles', 'patient');
  store.transaction(() => {
    for (const number of patients) {
      // One id serves the patient, the phone number and the visit, which is why statusOf can pass
      // the same number twice. Patient 100000 gets +963944100000.
      const id = String(number);
      rows.write('patient_profiles', { ...patient, id });
      rows.write('patient_phone_numbers', { id, patient_profile_id: id, value: `+963944${id}` });
      rows.write('patient_appointments', { ...visit, id, patient_profile_id: id, starts_at: startsIn(hours) });
    }
  });
};
const numbers = (from: number, count: number) => Array.from({ length: count }, (_, index) => from + index);
const statusOf = (patient: number) =>
  reminderLog(services.store)
    .about(String(patient), String(patient))
    .map(({ status }) => status);
const countAsked = async (minutesLater: number) => {
  // Emptied first, so that the result counts the requests of this look alone.
  gateway.messages.length = 0;
  await look(minutesLater).catch(() => undefined);
  return gateway.messages.length;
};

it('tells everybody else when the gateway turns away one number, and gives that one up after some hours', async () => {
  const [blocked = 0, ...others] = numbers(100_000, 20);
  bookFor([blocked], 20);
  bookFor(others, 21);
  gateway.answer = ({ to }) => ({ status: to.endsWith(String(blocked)) ? 403 : 200 });
  // The refused number is due before the others, yet the look fails only after they have been
  // told.
  await expect(look()).rejects.toThrow('answered 403');
  expect(others.flatMap(statusOf)).toEqual(others.map(() => 'sent'));

  // It holds up nobody from then on, and isn't asked for at each look.
  for (let minute = 1; minute <= 10; minute++) await look(minute);
  expect(gateway.messages.filter(({ to }) => to.endsWith(String(blocked)))).toHaveLength(3);
  expect(statusOf(blocked)).toEqual([]);
  bookFor(numbers(200_000, 1), 22);
  // Its visit is still at least twelve hours ahead by then, so the message is given up because of
  // the refusals, not because the visit has begun.
  await look(7 * 60);
  expect(statusOf(blocked)).toEqual(['failed']);
  expect(await countAsked(8 * 60)).toBe(0);
});

it('soon tells who is due after many numbers that are turned away', async () => {
  const others = numbers(200_000, 10);
  bookFor(numbers(100_000, 50), 20);
  bookFor(others, 21);
  // The prefix also fits the number of the patient from open, so 51 refused messages are due
  // before the ten others. Three looks have to get past all of them.
  gateway.answer = ({ to }) => ({ status: to.startsWith('+9639441') ? 403 : 200 });
  for (const minute of [0, 1, 2]) await expect(look(minute)).rejects.toThrow('answered 403');
  expect(others.flatMap(statusOf)).toEqual(others.map(() => 'sent'));
  bookFor(numbers(300_000, 1), 22);
  await look(3).catch(() => undefined);
  expect(statusOf(300_000)).toEqual(['sent']);
});

it('asks a gateway that is away only a few times, and tells everybody once it is back, or notes that it was too late', async () => {
  const [early, late] = [numbers(100_000, 40), numbers(200_000, 40)];
  bookFor(early, 4);
  bookFor(late, 20);
  gateway.answer = () => ({ status: 503 });
  for (const minute of [0, 1, 2]) expect(await countAsked(minute)).toBeLessThan(25);
  expect([...early, ...late].flatMap(statusOf)).toEqual([]);
  // The last looks before the first of them begin.
  for (let minute = 170; minute < 240; minute += 5) await countAsked(minute);
  expect(early.flatMap(statusOf)).toEqual(early.map(() => 'failed'));
  gateway.answer = () => ({ status: 200 });
  await look(241);
  await look(242);
  expect(late.flatMap(statusOf)).toEqual(late.map(() => 'sent'));
});

it('reminds nobody of a visit that is cancelled while others are told', async () => {
  const patients = numbers(100_000, 12);
  const last = String(patients.at(-1));
  bookFor(patients, 20);
  gateway.answer = ({ to }) => {
    // Visits at the same time are due in the order of their ids, so 100000 is answered first and
    // 100011, the last of the twelve, is cancelled while its reminder still waits.
    if (to.endsWith('100000')) changeVisit({ status: 'cancelled' }, last);
    return { status: 200 };
  };
  // All messages are written at once.
  const clock = vi.spyOn(performance, 'now').mockReturnValue(0);
  for (const minute of [0, 3]) await look(minute);
  clock.mockRestore();
  expect(reminderLog(services.store).about(last, last)).toMatchObject([{ kind: 'cancellation' }]);
});

it('loses few messages to a gateway that never answers, since none of them can be tried again', async () => {
  bookFor(numbers(100_000, 40), 20);
  const { carriers } = services;
  if (carriers) services.carriers = { ...carriers, gateway: () => Promise.reject(new Unanswered('No answer')) };
  await expect(look()).rejects.toThrow('No answer');
  // Of 41 messages that are due, five are lost. An unanswered message may have arrived, so it is
  // logged and not repeated, and the look has to stop early.
  expect(reminderLog(services.store).count('clinic')).toBe(5);
});

it('neither tries nor logs reminders where there is no gateway', async () => {
  close();
  open();
  // Leaves a change waiting to be told, which the look must remove, or a gateway added later would
  // send old news.
  moveVisit();
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  const end = keepReminders(services);
  vi.advanceTimersByTime(MINUTE_MS);
  // Waits for a look that is still running, so that the log and the changes are read after it.
  await end();
  vi.useRealTimers();
  expect([log(), appointmentChanges(services.store).of('visit', 'patient')]).toEqual([[], undefined]);
  expect(reported).not.toHaveBeenCalled();
});

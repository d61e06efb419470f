/*
 * Lets 150 visits change at random while sendReminders looks again and again, and checks what each
 * patient was left believing. Changes go in through applyChange; messages come out through a
 * gateway that records them per patient, refuses them, or delivers them and then throws
 * Unanswered. Each run of looks ends in a calm phase, and only after it does faultOf compare
 * messages and personal arrangements with the stored visits. The clock is set by hand and the
 * random numbers are seeded, so a failing seed can be run again.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { DAY_MS, HOUR_MS, MINUTE_MS } from '@quorvelane/domain/durations';
import type { StoredRow } from '@quorvelane/domain/tables';
import { formatClockTime, REMINDER_KINDS, WHATSAPP_TEMPLATE_NAMES } from '@quorvelane/reminder-messages';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { type Carry, Unanswered } from '../outbox/parcel.ts';
import { makeRandom } from '../sampleClinics/random.ts';
import { makeServices, type Services } from '../services.ts';
import { applyChange } from '../sync/applyChange.ts';
import { QUIET_MS } from './appointmentChanges.ts';
import { sendReminders } from './sendReminders.ts';

const VISITS = 150;
/** Each visit goes back and forth between them. */
const PATIENTS_OF_EACH = 3;
const BEGINNING = Date.parse('2026-03-01T09:00:00.000Z');
const DAY_OF_VISITS = BEGINNING + 9 * DAY_MS;
/**
 * 09:00 to 13:00 UTC on 10 March. The clock times must differ, since the gateway finds the start
 * again by the time written in the message.
 */
const STARTS = [0, 1, 2, 3, 4].map((hour) => new Date(DAY_OF_VISITS + hour * HOUR_MS).toISOString());
const clockTime = (start: string) => formatClockTime({ instant: Date.parse(start), orgTimezone: 'UTC' });

type Patient = {
  id: string;
  visitId: string;
  isBlocked: boolean;
  /** The start that was arranged with them in person, and when. */
  arranged?: string;
  /**
   * Within QUIET_MS of this moment the patient counts as still at the desk; see changeSomehow.
   */
  arrangedAt: number;
  /** What has reached their phone; no start for a cancellation. */
  messages: { kind: string; start?: string; isNear: boolean }[];
};

let folder: string;
let services: Services;
beforeEach(() => {
  // Only Date is faked: real timers go on, so awaited work can't get stuck on a clock that nobody
  // moves.
  vi.useFakeTimers({ toFake: ['Date'], now: BEGINNING });
  vi.spyOn(console, 'error').mockReturnValue();
  // By this clock the server pauses. The course of things must be the same each time.
  vi.spyOn(performance, 'now').mockReturnValue(0);
  folder = mkdtempSync(join(tmpdir(), 'quorvelane-reminders-'));
  services = makeServices(folder, () => 'http://localhost');
  // SQLite needn't wait for the disk, as the database is thrown away after the test.
  services.store.sqlite.pragma('synchronous = OFF');
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  services.store.close();
  rmSync(folder, { recursive: true });
});

const addPatients = (): Patient[] => {
  const { store, rows } = services;
  const agreed_to_reminders_at = new Date(BEGINNING - DAY_MS).toISOString();
  return store.transaction(() => {
    rows.write('organizations', { id: 'clinic', name: 'عيادة الأمل', country: 'SY', timezone: 'UTC' });
    rows.write('organization_preferences', { id: 'clinic', organization_id: 'clinic', reminders_enabled: 1 });
    return Array.from({ length: VISITS * PATIENTS_OF_EACH }, (_, index) => {
      // Six digits for each, so no id is the end of another and the gateway can find the patient
      // by the number: index 7 has id 100007, visit 2 and +963944100007.
      const id = String(100_000 + index);
      rows.write('patient_profiles', { id, organization_id: 'clinic', agreed_to_reminders_at });
      rows.write('patient_phone_numbers', { id, patient_profile_id: id, value: `+963944${id}` });
      const visitId = `visit ${Math.floor(index / PATIENTS_OF_EACH)}`;
      return { id, visitId, isBlocked: index % 50 === 0, arrangedAt: 0, messages: [] };
    });
  });
};
/**
 * Without a start this compares with NaN and gives false, as for a cancellation.
 */
const isNear = (start?: string | null) => Date.now() >= Date.parse(start ?? '') - DAY_MS;
const readVisit = (id: string) => services.rows.read('patient_appointments', id);

/** What is wrong for the patient: the last that they heard must hold, and they hear nothing twice. */
const faultOf = ({ id, visitId, isBlocked, arranged, messages }: Patient): string | undefined => {
  const visit = readVisit(visitId);
  // Undefined if the visit is gone, cancelled or another patient's. That equals the missing start
  // of a cancellation, which must then be the last message.
  const holds = visit?.patient_profile_id === id && visit.status !== 'cancelled' ? visit.starts_at : undefined;
  const last = messages.at(-1);
  const isTwice = messages.some(({ kind, start }, index) => {
    const before = messages[index - 1];
    // Who was told of a new hour long before is reminded all the same.
    return before && before.start === start && (kind !== 'reminder' || before.isNear);
  });
  if (isBlocked) return undefined;
  if (isTwice) return 'was told twice';
  // What was arranged in person counts only until the first message; from then on the last message
  // must agree with the visit.
  if ((last ? last.start : arranged) !== holds) return 'believes what does not hold';
  return holds && isNear(holds) && !last ? 'was not reminded' : undefined;
};

it.each([1, 2])('leaves each patient with what holds, whatever becomes of visits and messages (%i)', async (seed) => {
  const random = makeRandom(seed);
  const patients = addPatients();
  const change = (id: string, values: Partial<StoredRow<'patient_appointments'>> | null) => {
    const row = values && { ...readVisit(id), ...values, updated_at: new Date().toISOString() };
    applyChange(services, null, { table: 'patient_appointments', id, row });
  };
  const arrange = (patient: Patient, start: string) =>
    Object.assign(patient, { arranged: start, arrangedAt: Date.now() });

  const changeSomehow = (id: string) => {
    const visit = readVisit(id);
    if (!visit) return;
    const start = visit.starts_at ?? '';
    const isThis = (patient: Patient) => patient.id === visit.patient_profile_id;
    const concerned = patients.filter(({ visitId }) => visitId === id);
    const patient = concerned.find(isThis) as Patient;
    // At the desk a new hour is learned on the spot, and nothing is cancelled. A new hour doesn't
    // renew arrangedAt, so the span still runs from the first arrangement.
    const isAtDesk = Date.now() - patient.arrangedAt <= QUIET_MS;
    // 1 to 6 pick a start, perhaps the same one; 7 to 12 cancel, 13 to 19 hand the visit to
    // another patient, 20 deletes it. A cancelled visit is restored by 7 to 20.
    const way = random.whole(1, 20);
    if (way <= 6) {
      const next = random.pick(STARTS);
      change(id, { starts_at: next });
      if (isAtDesk) patient.arranged = next;
    } else if (visit.status === 'cancelled') {
      change(id, { status: 'scheduled' });
    } else if (way <= 12) {
      if (!isAtDesk) change(id, { status: 'cancelled' });
    } else if (way <= 19) {
      const other = random.pick(concerned.filter((one) => !isThis(one)));
      change(id, { patient_profile_id: other.id });
      patient.arranged = undefined;
      arrange(other, start);
    } else {
      change(id, null);
      patient.arranged = undefined;
    }
  };

  let isAway = false;
  let isCalm = false;
  const arrived = new Set<string>();
  const gateway: Carry = async ({ id, to, template }) => {
    const patient = patients.find((one) => to.endsWith(one.id)) as Patient;
    // While the message is on its way.
    if (!isCalm && random.chance(0.2)) changeSomehow(patient.visitId);
    if (isAway || patient.isBlocked) throw new Error('Not now');
    // A message tried again under the same id reaches the phone once, so only a second id can
    // count as told twice.
    if (!arrived.has(id)) {
      const kind = REMINDER_KINDS.find((one) => WHATSAPP_TEMPLATE_NAMES.plain[one] === template?.name) ?? '';
      const start = STARTS.find((one) => kind !== 'cancellation' && clockTime(one) === template?.values.time);
      patient.messages.push({ kind, start, isNear: isNear(start) });
    }
    arrived.add(id);
    // The patient has the message already, but the sender can't know that.
    if (!isCalm && random.chance(0.1)) throw new Unanswered('Too late');
    return {};
  };
  const lookAfter = async (minutes: number) => {
    vi.setSystemTime(Date.now() + minutes * MINUTE_MS);
    const carriers = { mail: gateway, gateway };
    // A look that fails doesn't end the test; the next one has to make up for it.
    await sendReminders({ ...services, carriers }, new Date()).catch(() => undefined);
  };
  const liveThrough = async (looks: number) => {
    isCalm = false;
    for (let look = 0; look < looks; look++) {
      // For about an hour each time.
      isAway = look % 20 >= 14;
      // About 12 of the 150 visits change before each look.
      for (let visit = 0; visit < VISITS; visit++) if (random.chance(0.08)) changeSomehow(`visit ${visit}`);
      await lookAfter(isAway ? 10 : random.pick([0.5, 1, 2.5, 3, 15]));
    }
    // Now nothing changes and only blocked patients are refused, so three looks within 12 minutes
    // must settle all that is still open.
    [isCalm, isAway] = [true, false];
    for (const minutes of [3, 3, 6]) await lookAfter(minutes);
  };
  const faults = () =>
    patients.flatMap((patient) => (faultOf(patient) ? [{ fault: faultOf(patient), ...patient }] : []));

  for (const [index, patient] of patients.entries()) {
    // The first of each three gets the visit; the other two know of none until it is handed to
    // them.
    if (index % PATIENTS_OF_EACH > 0) continue;
    const start = random.pick(STARTS);
    const created_at = new Date().toISOString();
    change(patient.visitId, { patient_profile_id: patient.id, starts_at: start, status: 'scheduled', created_at });
    arrange(patient, start);
  }
  await liveThrough(50);
  expect(faults()).toEqual([]);
  // 13:00 on the day before: even the latest start, 13:00, is now exactly a day away, so reminders
  // are due for all that hold.
  vi.setSystemTime(DAY_OF_VISITS - 20 * HOUR_MS);
  await liveThrough(50);
  expect(faults()).toEqual([]);
});

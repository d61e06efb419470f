import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, openClinic } from '../support/clinic.ts';
import { dateText } from '../support/dateText.ts';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

/** A Monday in ten weeks: the clinic is open, and the demonstration has no appointments. */
const monday = new Date();
monday.setDate(monday.getDate() + 71 - monday.getDay());
const day = dateText(monday);
/** The phones are in Syria. */
const at = (time: string) => new Date(`${day}T${time}:00+03:00`).toISOString();

it.each([
  { system: 'android', patient: 'لؤلؤة' },
  { system: 'ios', patient: 'ياقوتة' },
] as const)(
  'shows the right hours, and lets a finger pull the end of an appointment, with $system',
  async ({ system, patient }) => {
    const now = new Date().toISOString();
    const { organization_id } = clinic.memberOf('doctor');
    const times = { created_at: now, updated_at: now };
    const id = clinic.book(
      clinic.add('patient_profiles', { organization_id, first_name: patient, ...times }),
      at('11:00'),
      at('12:00'),
    );
    const phone = await clinic.openPhone('owner', { system });
    // Syria had another time zone then: without knowing that, the phone would name the day before.
    await phone.open('appointments?day=2021-01-05');
    await phone.sees('الثلاثاء');
    await phone.open(`appointments?custom=${day}`);
    await phone.sees(patient);
    const hours = (await phone.texts()).filter((text) => /^[٠-٩]+\s[صم]$/.test(text));
    expect([hours.at(0), hours.at(-1)]).toEqual([expect.stringMatching(/^١\s.*ص/), expect.stringMatching(/^١١\s.*م/)]);

    await phone.hold(new RegExp(`^${patient}.*١١:٠٠`));
    await phone.pull('block-resize-bottom-end', { x: 0, y: 100 });
    await expect.poll(() => clinic.server.services.rows.read('patient_appointments', id)?.ends_at).toBe(at('13:00'));
    expect(clinic.faults).toEqual([]);
  },
);

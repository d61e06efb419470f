/*
 * Sets the clinic's time zone to Berlin and opens its calendar on a computer there and on a phone
 * in New York. Both must show an appointment at the clinic's hours, whatever the device's own
 * zone. Each then enters noon as the new time, which must reach the server as the clinic's noon.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, DESKTOP, openClinic, PHONE } from './support/clinic.ts';
import { dateText } from './support/dateText.ts';
import { atHour, quietDay, times } from './support/quietDay.ts';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
  const id = clinic.memberOf('doctor').organization_id ?? '';
  // As if it had been opened on a computer abroad.
  clinic.write('organizations', id, {
    ...clinic.server.services.rows.read('organizations', id),
    timezone: 'Europe/Berlin',
  });
});
afterAll(() => clinic.close());

it.each([
  ['computer in Berlin', { ...DESKTOP, timezoneId: 'Europe/Berlin' }, 'زمردة'],
  ['phone in New York', { ...PHONE, timezoneId: 'America/New_York' }, 'مرجانة'],
])('shows and books by the clinic’s clocks: %s', async (_, device, name) => {
  const { organization_id } = clinic.memberOf('doctor');
  // Both runs book the same hours in one clinic, so the block is found by a name of its own.
  const patient = clinic.add('patient_profiles', { organization_id, first_name: name, ...times });
  const visit = { patient_profile_id: patient, status: 'scheduled', ...times };
  const id = clinic.add('patient_appointments', { ...visit, starts_at: atHour(10), ends_at: atHour(11) });
  const page = await clinic.signIn('owner', device);
  await page.goto(`/appointments?day=${dateText(quietDay)}`);
  await page.getByTestId('clinic-time').waitFor();
  const block = page.getByTestId('calendar').locator(`[data-block][aria-label*="${name}"]:not([aria-hidden=true] *)`);
  // The digits may be Western or Arabic; the hours may not differ.
  expect(await block.getAttribute('aria-label')).toMatch(/(10:00|١٠:٠٠)–(11:00|١١:٠٠) ص/);

  await block.press('Enter');
  const time = page.getByTestId('appointment-time');
  await expect.poll(() => time.inputValue()).toMatch(/(10:00|١٠:٠٠) ص/);
  // With `م` this is noon and not midnight, hence `atHour(12)` below.
  await time.fill('12:00 م');
  await page.getByTestId('form-save').click();
  await expect.poll(() => clinic.server.services.rows.read('patient_appointments', id)?.starts_at).toBe(atHour(12));
  expect(clinic.faults).toEqual([]);
});

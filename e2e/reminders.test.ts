/*
 * Checks that the reminder the server sends is the text that the settings page previews, and that
 * the switch for reminders works offline and reaches colleagues. The tests share `clinic` and the
 * page `rana`: the second goes on from the settings page that the first opened, and looks for the
 * patient whom the first put into the send history. Reminders are sent by calling the server's
 * function with a chosen time, so nothing waits for a real day to pass.
 */
import { DAY_MS } from '@quorvelane/domain/durations';
import { sampleAppointmentInstant } from '@quorvelane/reminder-messages';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { sendReminders } from '../apps/server/src/reminders/sendReminders.ts';
import { type Clinic, DESKTOP, openClinic, PHONE } from './support/clinic.ts';
import { waitForAppCache } from './support/waitForAppCache.ts';

const CLINIC_PHONE = '+963944123456';
const PATIENT_PHONE = '+963955123451';

let clinic: Clinic;
let rana: Page;
beforeAll(async () => {
  clinic = await openClinic();
  rana = await clinic.signIn('owner', PHONE);
});
afterAll(() => clinic.close());

const openReminders = async (page: Page) => {
  await page.goto('/settings/reminders');
  await page.getByTestId('reminders-enabled').waitFor();
};

/** Books the appointment that the preview describes, and lets the server send its reminders a day before. */
const remindSample = async () => {
  const { services } = clinic.server;
  const organization_id = clinic.memberOf('assistant').organization_id ?? '';
  const orgTimezone = services.rows.read('organizations', organization_id)?.timezone;
  // The other times are counted from this start. The patient is created and consents three days
  // before, the server is told that it is one day before, and `at(1 / 24)` ends the appointment an
  // hour later, so 10:30 to 11:30.
  const start = sampleAppointmentInstant({ now: Date.now(), orgTimezone, daysAhead: 0, hour: 10, minute: 30 });
  const at = (days: number) => new Date(start + days * DAY_MS).toISOString();
  const times = { created_at: at(-3), updated_at: at(-3) };
  const name = { first_name: 'رنيم', last_name: 'الأحمد', gender: 'f' };
  const patientId = clinic.add('patient_profiles', {
    organization_id,
    ...name,
    agreed_to_reminders_at: at(-3),
    ...times,
  });
  clinic.add('patient_phone_numbers', { patient_profile_id: patientId, value: PATIENT_PHONE, ...times });
  clinic.book(patientId, at(0), at(1 / 24), times);
  // The second argument stands in for the clock.
  await sendReminders(services, new Date(at(-1)));
  const message = services.outbox.list(true).find(({ to }) => to === PATIENT_PHONE);
  // Missing parts join as empty text, so an unsent message gives ''. Any preview contains that,
  // which is why the test looks for the clinic's number in the message first.
  return [message?.subject, message?.text, message?.footer].join('');
};

it('sends patients exactly the message of the preview, with the number that was just verified', async () => {
  const { store, rows } = clinic.server.services;
  const own = rows.read('organizations', clinic.memberOf('assistant').organization_id ?? '');
  const name = 'مركز الدكتورة رنا الحلبي لطب وجراحة وتجميل الفم والأسنان';
  // Only the beginning of this long name is expected in the message, which leaves room for
  // shortening it.
  if (own) store.transaction(() => rows.write('organizations', { ...own, name }));
  await openReminders(rana);
  await rana.getByTestId('reminder-phone').click();
  await rana.getByText('إضافة رقم...').click();
  await rana.getByTestId('org-phone-input').fill(CLINIC_PHONE);
  await rana.getByTestId('send-org-phone-code').click();
  // The code is looked up by the number without its plus: '+963944123456' becomes '963944123456'.
  await rana.getByTestId('org-phone-code').fill(await clinic.readCode(CLINIC_PHONE.slice(1)));
  await rana.getByTestId('verify-org-phone').click();
  const preview = rana.getByTestId('message-preview');
  await preview.getByText(CLINIC_PHONE).first().waitFor();
  // The preview can show the number before the server has stored the choice, and `remindSample`
  // works with what the server has stored.
  await expect
    .poll(() => {
      const { rows } = clinic.server.services;
      const [own] = rows.find('org_phone_numbers', { value: CLINIC_PHONE });
      return rows.find('organization_preferences', { preferred_reminders_message_phone_number_id: own?.id ?? '' });
    })
    .toHaveLength(1);

  const sent = await remindSample();
  expect(sent).toContain(CLINIC_PHONE);
  expect(sent).toContain('مركز الدكتورة رنا');
  // Contained and not equal, since the preview element may hold more text than the message.
  expect(await preview.textContent()).toContain(sent);
  // The reminder was sent after the page had loaded its history.
  await rana.getByTestId('reminder-history-refresh').click();
  await rana.getByTestId('reminder-send-history').getByText('رنيم الأحمد').waitFor();
  expect(clinic.faults).toEqual([]);
});

it('switches reminders off without a network, and later also for colleagues who may only read the setting', async () => {
  const huda = await clinic.signIn('assistant', DESKTOP);
  await openReminders(huda);
  await huda.getByTestId('reminders-refusal').waitFor();
  // `map` returns an array of unknown length; the cast restores the pair, so that neither locator
  // may be undefined.
  const [own, colleagues] = [rana, huda].map((page) => page.getByTestId('reminders-enabled')) as [
    ReturnType<Page['getByTestId']>,
    ReturnType<Page['getByTestId']>,
  ];
  expect(await colleagues.isDisabled()).toBe(true);

  // The reload below has to be served from this cache, as the server is down by then.
  await waitForAppCache(rana);
  await clinic.server.stop();
  await rana.reload();
  // Proves that the page came up offline: the history needs the server, while the switch must work
  // without it.
  await rana.getByText('يجب الاتصال بالإنترنت لعرض سجلّ الإرسال').waitFor();
  await own.click();
  await expect.poll(() => own.getAttribute('aria-checked')).toBe('false');
  // The change is still only on Rana's device.
  expect(await colleagues.getAttribute('aria-checked')).toBe('true');

  await clinic.server.restart();
  // Huda's page isn't reloaded: the change has to go from Rana's device to the server and on to
  // hers by itself.
  await expect.poll(() => colleagues.getAttribute('aria-checked')).toBe('false');
  await rana.getByTestId('reminder-send-history').getByText('رنيم الأحمد').waitFor();
  expect(clinic.faults).toEqual([]);
});

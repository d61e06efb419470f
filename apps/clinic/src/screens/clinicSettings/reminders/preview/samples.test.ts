/*
 * Checks the sample messages of the preview against fixed times and a fixed clock, so that whole
 * Arabic sentences can be compared. The expected reminder text comes from renderMessageBody with
 * its values written out by hand, which tests the dates, names and clock times that createSamples
 * works out. Further cases cover truncated names, longer lead times, templates from the server and
 * the random draw of times.
 */
import { REMINDER_KINDS, type ReminderKind, renderMessageBody } from '@quorvelane/reminder-messages';
import { afterEach, expect, it, vi } from 'vitest';
import { createSamples, drawSampleTimes } from './samples';

afterEach(() => vi.restoreAllMocks());

const PHONE = '+963933456789';
const clinic = {
  name: 'عيادة الياسمين',
  timezone: 'Asia/Damascus',
  locale: 'ar_SY',
  hourCycle: 'follow_locale',
  leadHours: 24,
};
/**
 * A Wednesday morning in Damascus. With 24 hours of lead the sample appointment is 0 days ahead,
 * today at 10:30, so its reminder went out on Tuesday the 22nd at 10:30: "أمس" above the message,
 * "غد الأربعاء" within it.
 */
const now = Date.parse('2026-12-23T09:00:00+03:00');
const times = {
  reminder: { hour: 10, minute: 30 },
  change_notification: { hour: 14, minute: 5 },
  cancellation: { hour: 16, minute: 55 },
};
const onWhatsApp = { channel: 'whatsapp', gender: 'f' } as const;

it('reads as the message that was sent yesterday, letter by letter', () => {
  const samples = createSamples({ ...clinic, phoneE164: PHONE }, times, now);
  expect([samples.sentAtDay, samples.sentAtClock]).toEqual(['أمس', '١٠:٣٠ صباحًا']);
  const body = renderMessageBody('reminder', {
    patientName: 'السيدة رنيم الأحمد',
    clinicName: 'عيادة الياسمين',
    clinicPhoneE164: PHONE,
    date: 'غد الأربعاء، ٢٣ كانون الأول ٢٠٢٦',
    time: '١٠:٣٠ صباحًا',
  });
  expect(samples.contentOf('reminder', { channel: 'sms', gender: 'f' })).toEqual({ body });
  expect(samples.contentOf('reminder', onWhatsApp)).toEqual({ header: 'تذكير بموعدك', body, footer: 'عيادة الياسمين' });
  expect(samples.contentOf('change_notification', onWhatsApp)?.body).toContain(
    'غد الأربعاء، ٢٣ كانون الأول ٢٠٢٦ الساعة ٢:٠٥ ظهرًا',
  );
  expect(samples.contentOf('cancellation', { channel: 'sms', gender: null })?.body).toMatch(
    /^مرحبًا السيد\/ة نور الأحمد، أُلغيَ/,
  );
});

it('shows a long name as patients read it', () => {
  const name = 'مركز الدكتور أحمد الحلبي لطب وجراحة وتجميل الفم والأسنان';
  const content = createSamples({ ...clinic, name }, times, now).contentOf('reminder', onWhatsApp);
  // The body must carry the same truncated name as the footer, which is why the next check is
  // built from the footer.
  expect(content?.footer).toBe('مركز الدكتور أحمد الحلبي لطب وجراحة وتج…');
  expect(content?.body).toContain(`في ${content?.footer} يوم`);
});

// 48 hours put the appointment ceil(48 / 24) - 1 = 1 day ahead, on Thursday the 24th. Its reminder
// still dates from the 22nd, so the label above stays "أمس".
it('names the day of the week without "غد" where the clinic reminds two days ahead', () => {
  const samples = createSamples({ ...clinic, leadHours: 48 }, times, now);
  expect(samples.sentAtDay).toBe('أمس');
  expect(samples.contentOf('reminder', onWhatsApp)?.body).toContain('يوم الخميس، ٢٤ كانون الأول ٢٠٢٦');
});

it.each([
  ['current ones of the server before those in the application', undefined, ['reminder', 'change_notification']],
  ['with a number too', PHONE, ['cancellation']],
  ['none of the server', PHONE, []],
] as const)('takes WhatsApp templates by their kind: %s', (_, phoneE164, known) => {
  const samples = createSamples({ ...clinic, phoneE164 }, times, now);
  const templates = known.map((kind: ReminderKind) => ({ kind, header: null, body: 'جديد {{clinic}}', footer: null }));
  for (const kind of REMINDER_KINDS) {
    const content = samples.contentOf(kind, { ...onWhatsApp, templates });
    if (known.some((one) => one === kind)) expect(content?.body).toBe('جديد عيادة الياسمين');
    else {
      // Without a server template the WhatsApp text equals that of the SMS, with the phone number
      // in it exactly when the clinic has one.
      expect(content?.body).toBe(samples.contentOf(kind, { channel: 'sms', gender: 'f' })?.body);
      expect(content?.body.includes(PHONE)).toBe(phoneE164 === PHONE);
    }
  }
});

it('draws times from 9:00 to 16:55, in steps of five minutes', () => {
  const random = vi.spyOn(Math, 'random');
  // 0.13 gives floor(12.48) = 12 steps, or 60 minutes after 9:00; 0.9999 gives step 95, or 475
  // minutes, the last time that can be drawn.
  const drawn = [0, 0.13, 0.9999].map((value) => {
    random.mockReturnValue(value);
    return drawSampleTimes().cancellation;
  });
  expect(drawn).toEqual([
    { hour: 9, minute: 0 },
    { hour: 10, minute: 0 },
    { hour: 16, minute: 55 },
  ]);
});

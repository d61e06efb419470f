/*
 * These tests run the package through its index: sentences, templates, names and clock times go in
 * as a caller would pass them, and whole Arabic texts are compared. The SMS body is the yardstick,
 * and the WhatsApp template, once filled, must give the same words. Instants are written with
 * their offset, so the machine's own zone changes nothing. The cache of formatters belongs to the
 * module and outlives a single test, which the last test makes use of.
 */
import { MINUTE_MS } from '@quorvelane/domain/durations';
import { expect, it, vi } from 'vitest';
import {
  contactInstruction,
  formatAppointmentForMessage,
  formatClockTime,
  honorificFor,
  messageLocale,
  patientDisplayName,
  REMINDER_KINDS,
  relativeDayLabel,
  renderMessageBody,
  renderTemplate,
  renderTemplateText,
  sampleAppointmentInstant,
  snapshotTemplate,
  templatePlaceholders,
  WHATSAPP_TEMPLATE_NAMES,
  whatsAppVariables,
  writeReminder,
} from './index.ts';

/**
 * Gives milliseconds since the epoch. The text needs an offset or a Z: without one, Date.parse
 * would read a date with a time in the machine's zone.
 */
const at = (text: string) => Date.parse(text);
const facts = { patientName: 'السيدة رنيم الأحمد', clinicName: 'عيادة الياسمين', time: '١٠:٣٠ صباحًا' };
const PHONE = '+963933456789';
/**
 * Has the fields of both message shapes, so one object serves each kind. Where `newDate` and
 * `newTime` exist they win over `date` and `time`; here both pairs hold the same text.
 */
const paramsFor = (clinicPhoneE164?: string) => ({
  ...facts,
  clinicPhoneE164,
  date: 'غد الأربعاء',
  newDate: 'غد الأربعاء',
  newTime: facts.time,
});

it('says in whole sentences what became of the appointment, and whom to call', () => {
  // The escapes are the invisible left-to-right isolate and its closing mark. They keep the plus
  // sign in front of the number within a right-to-left sentence.
  expect(renderMessageBody('reminder', paramsFor(PHONE))).toBe(
    'مرحبًا السيدة رنيم الأحمد، هذا تذكير بموعدك في عيادة الياسمين يوم غد الأربعاء الساعة ١٠:٣٠ صباحًا. إذا رغبت في تغيير الموعد أو أردت الاستفسار، يُرجى الاتصال بالعيادة على الرقم \u2066+963933456789\u2069.',
  );
  expect(renderMessageBody('change_notification', paramsFor())).toBe(
    'مرحبًا السيدة رنيم الأحمد، تغيّر موعدك في عيادة الياسمين. الموعد الجديد: يوم غد الأربعاء الساعة ١٠:٣٠ صباحًا. إذا رغبت في إلغاء الموعد أو تغييره مُجدّدًا أو أردت الاستفسار، يُرجى الاتصال بالعيادة.',
  );
  // An empty number counts as none, since the instruction tests for truthiness: the sentence ends
  // after the clinic.
  expect(renderMessageBody('cancellation', paramsFor(''))).toBe(
    'مرحبًا السيدة رنيم الأحمد، أُلغيَ موعدك في عيادة الياسمين الذي كان يوم غد الأربعاء الساعة ١٠:٣٠ صباحًا. إذا أردت الاستفسار، يُرجى الاتصال بالعيادة.',
  );
});

it('says the same on WhatsApp as in an SMS, with and without a number', () => {
  for (const kind of REMINDER_KINDS) {
    for (const phone of [PHONE, undefined]) {
      const { variant, variables } = whatsAppVariables(kind, paramsFor(phone));
      const template = snapshotTemplate(WHATSAPP_TEMPLATE_NAMES[variant][kind], 'ar');
      // Compares the order too: the variables must be built in the order in which the body names
      // them. In the plain variant the instruction is already written into the body, so neither
      // side lists it.
      expect(template && templatePlaceholders(template.body)).toEqual(Object.keys(variables));
      expect(template && renderTemplate(template, variables)).toMatchObject({
        body: renderMessageBody(kind, paramsFor(phone)),
        footer: 'عيادة الياسمين',
      });
    }
  }
  expect(snapshotTemplate('quorvelane_appointment_change', 'en')).toBeUndefined();
});

it('writes names alike on both channels: cut to their length, and without anything to open', () => {
  // Also passed as `now`, so the appointment is today and its date begins with the weekday,
  // without the word for tomorrow.
  const startsAt = at('2026-12-23T10:30:00+03:00');
  const clinic = {
    name: 'مركز الدكتور أحمد الحلبي evil.example لطب وجراحة وتجميل الفم والأسنان',
    orgTimezone: 'Asia/Damascus',
  };
  const patient = { firstName: 'رنيم', lastName: null, gender: 'f' };
  const write = (name: string) =>
    writeReminder({ kind: 'reminder', clinic: { ...clinic, name }, patient, startsAt, now: startsAt });
  const { sms, whatsapp } = write(clinic.name);
  // The web address is gone and the rest is cut to 40 characters, the ellipsis included. Body and
  // footer must show this same form.
  const shown = 'مركز الدكتور أحمد الحلبي لطب وجراحة وتج…';
  expect(sms.body).toContain(`مرحبًا السيدة رنيم، هذا تذكير بموعدك في ${shown} يوم الأربعاء`);
  expect(whatsapp).toEqual({ header: 'تذكير بموعدك', body: sms.body, footer: shown });
  expect(write('evil.example').sms.body).toContain('بموعدك في عيادتك يوم');
});

it('fills what it knows and nothing else', () => {
  const text = '{{ patientName }} {{clinic}} {{toString}} {{empty}}|{{none}}';
  // Filling is a single pass, so a placeholder inside a value stays text. `toString` is inherited,
  // not an own key, and stays unfilled; an empty text fills its place, while null leaves the
  // placeholder standing.
  expect(renderTemplateText(text, { patientName: '{{clinic}}', clinic: 7, empty: '', none: null })).toBe(
    '{{clinic}} 7 {{toString}} |{{none}}',
  );
  expect(templatePlaceholders('{{date}} {{ date }}')).toEqual(['date', 'date']);
  expect(contactInstruction('')).toBe('يُرجى الاتصال بالعيادة');
});

it('addresses patients politely, also those whose gender nobody recorded', () => {
  expect(['m', ' F ', 'x', null].map(honorificFor)).toEqual(['السيد', 'السيدة', 'السيد/ة', 'السيد/ة']);
  expect(patientDisplayName('رنيم', '', 'f')).toBe('السيدة رنيم');
  expect(patientDisplayName('نور', 'الأحمد')).toBe('السيد/ة نور الأحمد');
});

it('writes in Arabic, whatever the clinic prefers on its screens', () => {
  // In turn: an underscore for a hyphen, an extension that asks for Latin digits and is cut off,
  // another language, Arabic without a region, and nothing. The last three fall back to Syria.
  const preferred = ['ar_EG', 'ar-SY-u-nu-latn', 'en-US', 'ar', undefined];
  expect(preferred.map(messageLocale)).toEqual([
    'ar-EG-u-ca-gregory',
    ...Array.from({ length: 4 }, () => 'ar-SY-u-ca-gregory'),
  ]);
});

it('names the part of the day by the hour on the clinic’s wall', () => {
  // Both sides of the borders at 6, 15 and 18 o'clock, and the first and last minutes of noon's
  // part: 14:59 still belongs to 12, 15:00 starts the next.
  const hours = ['00:30', '05:59', '06:00', '12:00', '14:59', '15:00', '17:59', '18:00'];
  const words = (hourCycle: string) =>
    hours.map((hour) => {
      const instant = at(`2026-12-23T${hour}:00+03:00`);
      // Takes away Arabic digits, colon and blanks, so that just the word for the part of the day
      // remains.
      return formatClockTime({ instant, orgTimezone: 'Asia/Damascus', hourCycle }).replace(/[٠-٩:\s]/g, '');
    });
  expect(words('follow_device')).toEqual(['فجرًا', 'فجرًا', 'صباحًا', 'ظهرًا', 'ظهرًا', 'عصرًا', 'عصرًا', 'مساءً']);
  expect(new Set(words('h24'))).toEqual(new Set(['']));
  // The setting `h24` is formatted as h23, so midnight begins with 00 and not 24. No zone is
  // given, so Damascus applies.
  expect(formatClockTime({ instant: at('2026-12-23T00:05:00+03:00'), hourCycle: 'h24' })).toBe('٠٠:٠٥');
});

it('tells today from tomorrow by the clinic’s calendar', () => {
  const clinic = { orgTimezone: 'Asia/Damascus' };
  // Just 45 minutes lie between the two instants, but midnight falls between them: calendar days
  // decide, not elapsed hours.
  const now = at('2026-12-22T23:30:00+03:00');
  const startsAt = at('2026-12-23T00:15:00+03:00');
  expect(formatAppointmentForMessage({ startsAt, now, ...clinic })).toEqual({
    date: 'غد الأربعاء، ٢٣ كانون الأول ٢٠٢٦',
    time: '١٢:١٥ فجرًا',
  });
  expect(formatAppointmentForMessage({ startsAt, now: startsAt - MINUTE_MS * 5, ...clinic }).date).toMatch(/^الأربعاء/);
  // Seen from the evening of the 22nd: the same day, the day before, two days before, and the next
  // day. The last gets its full date, as this label has no word for tomorrow.
  const labels = ['2026-12-22T08:00', '2026-12-21T23:59', '2026-12-20T23:59', '2026-12-23T00:01'].map((time) =>
    relativeDayLabel({ now, instant: at(`${time}:00+03:00`), ...clinic }),
  );
  expect(labels).toEqual(['اليوم', 'أمس', 'الأحد، ٢٠ كانون الأول ٢٠٢٦', 'الأربعاء، ٢٣ كانون الأول ٢٠٢٦']);
});

it('keeps the hour of the sample appointment when the clocks change', () => {
  const cairo = { orgTimezone: 'Africa/Cairo', orgLocale: 'ar_EG' };
  // Cairo goes from +02:00 to +03:00 on 24 April 2026. So 10:30 on its wall is 08:30 UTC today and
  // 07:30 UTC on the two days after.
  const sample = { now: at('2026-04-23T12:00:00Z'), hour: 10, minute: 30, ...cairo };
  const times = [0, 1, 2].map((daysAhead) => {
    const instant = sampleAppointmentInstant({ ...sample, daysAhead });
    return [new Date(instant).toISOString().slice(11, 16), formatClockTime({ instant, ...cairo })];
  });
  expect(times).toEqual([
    ['08:30', '١٠:٣٠ صباحًا'],
    ['07:30', '١٠:٣٠ صباحًا'],
    ['07:30', '١٠:٣٠ صباحًا'],
  ]);
});

it('goes by the clocks of Damascus where the clinic’s zone is missing or unknown', () => {
  const warn = vi.fn();
  const startsAt = at('2026-12-23T07:30:00Z');
  const expected = formatAppointmentForMessage({ startsAt, now: startsAt, orgTimezone: 'Asia/Damascus' });
  expect(formatAppointmentForMessage({ startsAt, now: startsAt, logger: { warn } })).toEqual(expected);
  expect(warn).toHaveBeenCalledWith('reminder_org_timezone_missing: falling back to Asia/Damascus');
  // `Damascus` is no IANA name: the formatter throws, and the zone is replaced. The warning above
  // is for a missing zone.
  expect(formatAppointmentForMessage({ startsAt, now: startsAt, orgTimezone: 'Damascus' })).toEqual(expected);
});

it('makes no new formatters for hundreds of messages at once', () => {
  // The day goes into the text as it is, so it needs two digits.
  const write = (day: number) =>
    formatAppointmentForMessage({
      startsAt: at(`2026-03-${day}T10:00:00+03:00`),
      now: at('2026-03-10T09:00:00+03:00'),
      orgTimezone: 'Asia/Damascus',
    });
  // Fills the cache before the spy is in place. The 11th is tomorrow and the 12th isn't, yet both
  // dates need the same formatters.
  write(11);
  const made = vi.spyOn(Intl, 'DateTimeFormat');
  write(12);
  expect(made).not.toHaveBeenCalled();
  made.mockRestore();
});

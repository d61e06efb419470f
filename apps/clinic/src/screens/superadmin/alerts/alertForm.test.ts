/*
 * Checks the alert form's two schemas and the summary shown before publishing. The clock is fixed
 * at `NOW`, and `form` lays each case's changes over the defaults for that moment, so expected
 * expiries are exact.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { plainDateTimeToISO, Temporal } from '#/utils/plainDates';
import { type AlertFormValues, alertFormDefaults, alertFormSchema, alertToPublishSchema } from './alertForm';
import { buildAlertSummary } from './buildAlertSummary';

/**
 * Minutes, seconds and a fraction are there to be cut off: a day later, rounded down to the hour,
 * is `TOMORROW` at 14:00.
 */
const NOW = Temporal.PlainDateTime.from('2026-12-22T14:37:21.5');
const TOMORROW = Temporal.PlainDateTime.from('2026-12-23T14:00');
beforeEach(() => {
  // Only Date is faked; timers stay real. The expiry check depends on the current time, so it must
  // agree with `NOW`.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.parse(plainDateTimeToISO(NOW)) });
});
afterEach(() => {
  vi.useRealTimers();
});

const form = (change: Partial<AlertFormValues> = {}): AlertFormValues => ({ ...alertFormDefaults(NOW), ...change });
/**
 * The space and the line break around the text must be gone in what is published.
 */
const arabic = { messageAr: ' صيانة الليلة\n' };
/**
 * Maps each field to its message and gives an empty object for valid values. If a field had
 * several issues, the last message would remain.
 */
const errorsOf = (schema: typeof alertToPublishSchema | typeof alertFormSchema, values: object) =>
  Object.fromEntries((schema.safeParse(values).error?.issues ?? []).map(({ path, message }) => [path[0], message]));

// One language is enough, and either may be the only one. English that was typed and then switched
// off is not published.
it.each([
  [arabic, [['ar_SY', 'صيانة الليلة']]],
  [
    { ...arabic, hasEnglish: true, messageEn: ' Upkeep ' },
    [
      ['ar_SY', 'صيانة الليلة'],
      ['en_US', 'Upkeep'],
    ],
  ],
  [{ messageAr: '  ', hasEnglish: true, messageEn: 'Upkeep' }, [['en_US', 'Upkeep']]],
  [{ ...arabic, messageEn: 'typed, and switched off again' }, [['ar_SY', 'صيانة الليلة']]],
])('publishes %j as %j, until the next day', (texts, expected) => {
  const { translations, expiresAt } = alertFormSchema.parse(form(texts));
  expect(translations.map(({ locale, message }) => [locale, message])).toEqual(expected);
  expect(expiresAt).toBe(plainDateTimeToISO(TOMORROW));
});

// An expiry that is missing and one that is no date get different messages. With the expiry
// switched off, neither matters, not even a half-typed text.
it.each([
  [{ messageAr: ' ' }, { messageAr: 'أدخل نصّ التنبيه بلغة واحدة على الأقلّ' }],
  [
    { hasEnglish: true, messageEn: ' ' },
    { messageAr: 'أدخل نصّ التنبيه بلغة واحدة على الأقلّ', messageEn: 'أدخل النصّ بالإنجليزية أو أوقف الخيار' },
  ],
  [{ ...arabic, hasEnglish: true }, { messageEn: 'أدخل النصّ بالإنجليزية أو أوقف الخيار' }],
  [{ ...arabic, expiresAt: null }, { expiresAt: 'حدّد تاريخ الانتهاء' }],
  [{ ...arabic, expiresAt: '2026-12-30' }, { expiresAt: 'تاريخ غير صحيح' }],
  [{ ...arabic, expiresAt: undefined, hasExpiry: false }, {}],
  [{ ...arabic, expiresAt: '31/4', hasExpiry: false }, {}],
])('finds the errors in %j: %j', (change, errors) => {
  // Both schemas must report the same here, so the check for a past expiry may not add a second
  // error. The changes are spread outside `form`, as some hold texts that its parameter type does
  // not admit.
  for (const schema of [alertFormSchema, alertToPublishSchema])
    expect(errorsOf(schema, { ...form(), ...change })).toEqual(errors);
});

it('refuses an alert that has expired, as when the form was opened the day before', () => {
  // Opened on the 21st at 14:37, the form offers the 22nd at 14:00, which is 37 minutes before
  // `NOW`.
  const begunYesterday = { ...arabic, expiresAt: alertFormDefaults(NOW.subtract({ days: 1 })).expiresAt };
  expect(Object.keys(errorsOf(alertToPublishSchema, form(begunYesterday)))).toEqual(['expiresAt']);
  expect(errorsOf(alertToPublishSchema, form({ ...begunYesterday, hasExpiry: false }))).toEqual({});
  expect(errorsOf(alertToPublishSchema, form(arabic))).toEqual({});
});

it('sums up what is about to be published, with a dash for what is missing', () => {
  const told = (change: Partial<AlertFormValues>) => {
    const rows = buildAlertSummary(form(change), {
      levelLabel: (level) => `<${level}>`,
      audienceLabel: (audience) => `<${audience}>`,
      dismissibilityLabel: (dismissibility) => `<${dismissibility}>`,
      formatDateTime: String,
    });
    // Wraps the value of an empty row in an array, so that one comparison covers both the dash and
    // the `isEmpty` flag.
    return Object.fromEntries(rows.map(({ key, value, isEmpty }) => [key, isEmpty ? [value] : value]));
  };
  expect(told({ hasEnglish: true, expiresAt: null })).toEqual({
    messageAr: ['—'],
    messageEn: ['—'],
    level: '<info>',
    audience: '<all>',
    dismissibility: '<dismissable>',
    expiry: ['—'],
  });
  expect(told({ ...arabic, messageEn: 'switched off' })).toMatchObject({
    messageAr: 'صيانة الليلة',
    expiry: '2026-12-23T14:00:00',
  });
  // English that is switched off has no row at all, whereas English that is switched on but blank
  // has a dash.
  expect(told({ messageEn: 'switched off' })).not.toHaveProperty('messageEn');
  expect(told({ hasExpiry: false }).expiry).toBe('لا ينتهي — يبقى حتى يُحذف يدويًّا');
});

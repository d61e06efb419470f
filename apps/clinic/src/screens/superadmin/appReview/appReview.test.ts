/*
 * Tests the parts of app review that need no rendering: the notes for reviewers, the text about an
 * account's roles, and the form's validation and conversion to server input. Expected texts are
 * written out in full, so a change of wording has to be made here as well.
 */
import {
  type AppReviewSlot,
  appReviewFormDefaults,
  appReviewFormSchema,
  createAppReviewSetSchema,
  toCreateAppReviewSetInput,
} from '@quorvelane/superadmin-db/appReview';
import { expect, it } from 'vitest';
import { reviewNotes, rolesText } from './appReviewTexts';

/**
 * The shows text is the part that matters here, as the notes are built from it.
 */
const persona = (key: string, shows: string) => ({
  key,
  name: key,
  email: `${key}@x.test`,
  shows,
  memberships: [],
  exists: true,
  lastSignInAt: null,
});
/**
 * The order of the personas counts: the first is the main account of the notes and the rest are
 * listed as others.
 */
const slotOf = (...personas: AppReviewSlot['personas']): AppReviewSlot => ({ slot: 1, organizations: [], personas });
/**
 * Starts with a capital on purpose. The notes put it in the middle of a sentence, so it has to
 * come out as "runs all three clinics".
 */
const owner = persona('owner', 'Runs all three clinics');
const doctor = persona('doctor', 'Sees their own patients');

it('writes notes with which a reviewer can sign in', () => {
  expect(reviewNotes(slotOf(owner, doctor), 'ios', 'Marsa-4817-Tal')).toBe(
    [
      'Sign-in (App Review Information)',
      'Email: owner@x.test',
      'Password: Marsa-4817-Tal',
      '',
      'This account runs all three clinics.',
      'All clinics, patients and amounts are fictional and generated for review. No message is ever sent to the patient phone numbers shown.',
      "The app is in Arabic (right-to-left). Each clinic uses its own country's currency, date and number formats.",
      '',
      'Other accounts (same password), if you want to check a specific role:',
      '- doctor@x.test: Sees their own patients',
      '',
      'Account deletion: Profile (الملف الشخصي) → Delete account (حذف الحساب). Deleting an account that owns a clinic schedules that clinic for deletion.',
    ].join('\n'),
  );
  // A single account leaves out the section about others, a null password leaves a bracketed text
  // to fill in, and Android has its own heading. A slot without accounts gives an empty text.
  const alone = reviewNotes(slotOf(owner), 'android', null);
  expect(alone).toMatch(/^Sign-in \(App access\)\nEmail: .+\nPassword: \[.+\]\n/);
  expect(alone).not.toContain('Other accounts');
  expect(reviewNotes(slotOf(), 'ios', 'x')).toBe('');
});

it('names the only clinic of a role, and counts several', () => {
  const place = (clinicName: string, ...roles: string[]) => ({ clinicKey: clinicName, clinicName, roles });
  // String stands in for the locale's number format, so that counts come out in plain digits.
  const say = (...places: ReturnType<typeof place>[]) => rolesText(places, String);
  expect(say(place('عيادة المرسى', 'doctor'))).toBe('طبيب في عيادة المرسى');
  expect(say(place('أ', 'owner'), place('ب', 'owner'))).toBe('مالك في عيادتين');
  expect(say(place('أ', 'owner'), place('ب', 'owner'), place('ج', 'owner'), place('د', 'doctor'))).toBe(
    'مالك في 3 عيادات، طبيب في د',
  );
  expect(say()).toBe('');
});

// Each row breaks one field of a form that is otherwise valid. The form holds the number of slots
// as text, hence '6'.
it.each([
  ['seed', 'q8 v2', 'البذرة أحرف لاتينية وأرقام فقط'],
  ['seed', 'بذرة', 'البذرة أحرف لاتينية وأرقام فقط'],
  ['seed', 'a'.repeat(65), 'البذرة طويلة جداً'],
  ['markets', [], 'اختر سوقاً واحداً على الأقل'],
  ['label', ' ٤ ', 'اكتب اسماً للمجموعة، مثل رقم الإصدار'],
  ['slotCount', '6', 'اختر عدد النسخ'],
  ['anchorDate', 'yesterday', 'تاريخ غير صحيح'],
  ['anchorDate', '1900-01-01', 'تاريخ غير صحيح'],
])('refuses %s %j', (field, value, message) => {
  // The field under test comes last in the object, so it also replaces the valid label when the
  // label itself is tested.
  const { error } = appReviewFormSchema.safeParse({ ...appReviewFormDefaults(), label: 'الإصدار', [field]: value });
  // Compares the whole list of issues, so a second message or one on another field fails the test
  // too.
  expect(error?.issues.map((issue) => [issue.path[0], issue.message])).toEqual([[field, message]]);
});

it('sends values that the server accepts: markets in their order, and no empty ones', () => {
  // The label has spaces around it and the seed consists of nothing else: the first must be
  // trimmed, the second left out.
  const values = { ...appReviewFormDefaults(), label: ' الإصدار ٤٫٢ ', slotCount: '2', seed: '  ' };
  // The markets are given in the wrong order, and must come out with ae before eg.
  const input = toCreateAppReviewSetInput({ ...values, markets: ['eg', 'ae'] });
  expect(input).toEqual({ label: 'الإصدار ٤٫٢', store: 'ios', slotCount: 2, markets: ['ae', 'eg'] });
  // Parsing with the server's schema must change nothing, which ties the form's output to what the
  // server expects.
  expect(createAppReviewSetSchema.parse(input)).toEqual(input);
});

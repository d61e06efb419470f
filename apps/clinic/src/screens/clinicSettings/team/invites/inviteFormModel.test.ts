/*
 * Checks the rules of the form that creates invitations: its field validators, its schema, the
 * input built for the server, and the texts that depend on role or reader. Expected messages are
 * written out in Arabic, so a change of wording must be made here as well.
 */
import { expect, it } from 'vitest';
import {
  CREATE_INVITE_FORM_DEFAULTS,
  type CreateInviteFormValues,
  clearedContactCopy,
  createInviteFormSchemaFor,
  honorificAfterRoleChange,
  inviteFieldValidators,
  toCreateInviteInput,
} from './inviteFormModel';

const { name, email, phone } = inviteFieldValidators(null);
/**
 * The defaults ask for an e-mail address but no number, so cases without changes test exactly
 * that.
 */
const valuesWith = (changes: Partial<CreateInviteFormValues>): CreateInviteFormValues => ({
  ...CREATE_INVITE_FORM_DEFAULTS,
  role: 'doctor',
  ...changes,
});
/**
 * Imitates the part of the field that validators read: its own value, and the form's other values,
 * which decide whether it is needed.
 */
const fieldOf = (value: string, changes: Partial<CreateInviteFormValues> = {}) => ({
  value,
  fieldApi: { form: { state: { values: valuesWith(changes) } } },
});

// The second name has 102 characters with its spaces but 100 without them, which is the longest
// allowed; 101 letters are refused.
it.each([
  ['   ', 'اكتب اسم العضو الجديد.'],
  [` ${'ه'.repeat(100)} `, undefined],
  ['ه'.repeat(101), 'الاسم طويل جدًا.'],
])('validates a name without surrounding spaces: "%s"', (value, expected) => {
  expect(name({ value })).toBe(expected);
});

// The last two rows hold a malformed address that passes, because the contact is switched off or
// the invitation goes by code.
it.each<[string, Partial<CreateInviteFormValues>, string | undefined]>([
  [' hala@clinic.test ', {}, undefined],
  ['hala@clinic', {}, 'البريد الإلكتروني غير صحيح.'],
  ['', {}, 'اكتب البريد الإلكتروني.'],
  ['hala', { hasEmail: false }, undefined],
  ['hala', { mode: 'code' }, undefined],
])('validates the address "%s" only if it will be sent', (value, changes, expected) => {
  expect(email(fieldOf(value, changes))).toBe(expected);
});

it('asks for a number only where it is wanted', () => {
  expect(phone(fieldOf('', { hasPhone: true }))).toBe('اكتب رقم الهاتف.');
  expect(phone(fieldOf(''))).toBeUndefined();
});

it('asks for a role and for a way to reach somebody, in the reader’s words', () => {
  const wrong = (changes: Partial<CreateInviteFormValues>) =>
    createInviteFormSchemaFor('female')
      .safeParse(valuesWith(changes))
      .error?.issues.map(({ path, message }) => [path[0], message]);
  // One missing choice is reported at both switches, so each can show it.
  const reach = 'اختاري البريد الإلكتروني أو رقم الهاتف.';
  expect(wrong({ role: undefined, hasEmail: false })).toEqual([
    ['role', 'اختاري دور العضو الجديد.'],
    ['hasEmail', reach],
    ['hasPhone', reach],
  ]);
  // An invitation by code needs no contact, so parsing succeeds and there is no error to list.
  expect(wrong({ hasEmail: false, mode: 'code' })).toBeUndefined();
});

it.each<[string, Partial<CreateInviteFormValues>, object]>([
  ['a code alone', { mode: 'code' }, { kind: 'code' }],
  ['no contact that was switched off', { hasPhone: false }, { kind: 'known', email: 'hala@clinic.test' }],
  ['both contacts', { hasPhone: true }, { kind: 'known', email: 'hala@clinic.test', phone: '+963944123456' }],
])('sends %s', (_, changes, contact) => {
  // Both contacts are filled in with stray spaces in every case, to show that unwanted ones are
  // dropped and the others trimmed.
  const typed = { email: ' hala@clinic.test ', phone: '+963944123456 ' };
  expect(toCreateInviteInput(valuesWith({ ...typed, ...changes }), 'clinic')).toEqual({
    organizationId: 'clinic',
    role: 'doctor',
    metadata: null,
    name: null,
    title: null,
    gender: null,
    contact,
  });
});

// A title that doesn't suit the new role becomes empty, as 'mr' does for a doctor; 'mrs' stays for
// an admin.
it.each([
  ['mr', 'doctor', ''],
  ['mrs', 'admin', 'mrs'],
  ['', 'admin', ''],
] as const)('keeps the title "%s" for the role %s where it fits', (honorific, role, expected) => {
  expect(honorificAfterRoleChange(honorific, role)).toBe(expected);
});

it('says which contact the server removed, and why if that is known', () => {
  // The address contains "$&", which String.replace would expand to the matched text if it were
  // passed as a plain replacement; it must appear unchanged.
  const told = (reason?: string) => clearedContactCopy('email', reason, 'female', 'a$&b@clinic.test');
  expect(told('setter_lacks_rights')).toContain('لأنّ من أضافه');
  expect(told()).toBe('حُذف البريد a$&b@clinic.test من الدعوة بعد تغيير صلاحياتها. أضيفيه مجدّدًا إن كان صحيحًا.');
});

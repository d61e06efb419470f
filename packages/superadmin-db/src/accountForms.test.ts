/*
 * These tests hold the account forms to two things: which fields an error appears under, and what
 * a valid form hands over to the server. Each case starts from the form's defaults and overrides a
 * few values. Expected fields are compared in the order in which the checks report them, so moving
 * a check can break a test without changing a rule.
 */
import { expect, it } from 'vitest';
import {
  ASSIGN_TO_ORGANIZATION_FORM_DEFAULTS,
  assignmentSchema,
  assignToOrganizationFormSchema,
  CREATE_USER_FORM_DEFAULTS,
  changeEmailFormSchema,
  createUserFormSchema,
  setPasswordFormSchema,
} from './accountForms.ts';

const CLINIC = '3f0c1d1e-4a52-4c57-9d6a-0d3c1a6f6a10';
/**
 * The defaults choose an existing clinic, so cases that name no mode are judged as that.
 */
const form = (values: object) => ({ ...ASSIGN_TO_ORGANIZATION_FORM_DEFAULTS, ...values });

// A new clinic with no roles has `roles` twice: none is chosen, and the owner is missing. Mode
// `none` reports the mode alone, since the clinic's other fields aren't looked at then.
it.each([
  [{ organizationMode: 'none' }, ['organizationMode']],
  [{}, ['organizationId', 'roles']],
  [{ organizationId: CLINIC, roles: ['owner', 'admin'] }, ['roles']],
  [{ organizationMode: 'new', organizationName: ' ' }, ['organizationName', 'roles', 'roles']],
  [{ organizationMode: 'new', organizationName: 'الأمل', roles: ['doctor'] }, ['roles']],
  [{ organizationId: CLINIC, roles: ['doctor'] }, []],
])('tells what is wrong with %j under its fields: %j', (values, fields) => {
  const { error } = assignToOrganizationFormSchema.safeParse(form(values));
  expect((error?.issues ?? []).map(({ path }) => path[0])).toEqual(fields);
});

it('hands over a new clinic without an empty description', () => {
  const values = form({
    organizationMode: 'new',
    organizationName: ' الأمل ',
    organizationDescription: '  ',
    roles: ['owner'],
  });
  const input = assignToOrganizationFormSchema.parse(values);
  expect(input).toEqual({ organization: { kind: 'new', name: 'الأمل' }, roles: ['owner'] });
  // What the form hands over passes the server's schema and comes out unchanged.
  expect(assignmentSchema.parse(input)).toEqual(input);
});

it('says under its field that a text of a new clinic is longer than the server takes', () => {
  const newClinic = (nameLength: number, descriptionLength: number) =>
    form({
      organizationMode: 'new',
      organizationName: 'ع'.repeat(nameLength),
      organizationDescription: 'و'.repeat(descriptionLength),
      roles: ['owner'],
    });
  // The longest texts that fit, 100 and 1000 characters; the next case has one more of each.
  expect(assignmentSchema.safeParse(assignToOrganizationFormSchema.parse(newClinic(100, 1000))).success).toBe(true);
  const { error } = assignToOrganizationFormSchema.safeParse(newClinic(101, 1001));
  expect(error?.issues.map(({ path }) => path[0])).toEqual(['organizationName', 'organizationDescription']);
});

it('lets no request make an owner of a clinic that there is', () => {
  const organization = { kind: 'existing', organizationId: CLINIC };
  expect(assignmentSchema.safeParse({ organization, roles: ['owner'] }).success).toBe(false);
});

it('reads addresses in lower case, and passwords as they are typed', () => {
  expect(changeEmailFormSchema.parse({ email: ' Hala@Example.com ', autoConfirm: true }).email).toBe(
    'hala@example.com',
  );
  // Eight blanks reach the minimum length and aren't trimmed away.
  const spaces = '        ';
  expect(setPasswordFormSchema.parse({ password: spaces, passwordConfirmation: spaces })).toEqual({ password: spaces });
  // 73 characters are one too many, and the confirmation differs as well: the length error doesn't
  // keep the comparison from running.
  const { error } = setPasswordFormSchema.safeParse({ password: 'x'.repeat(73), passwordConfirmation: '' });
  expect(error?.issues.map(({ path }) => path[0])).toEqual(['password', 'passwordConfirmation']);
});

/**
 * Has valid names and no clinic, so that the errors left are those of the contacts.
 */
const newUser = (values: object) => ({ ...CREATE_USER_FORM_DEFAULTS, firstName: 'هالة', lastName: 'قبّاني', ...values });

it.each([
  [{}, ['hasEmail', 'hasPhone'], 'اختر بريدًا إلكترونيًّا أو رقم هاتف على الأقلّ'],
  [{ hasEmail: true, email: ' ' }, ['email'], 'البريد الإلكتروني إجباريّ'],
  [{ hasEmail: true, email: 'hala@' }, ['email'], 'عنوان البريد الإلكتروني غير صحيح'],
  [{ hasPhone: true }, ['phone'], 'رقم الهاتف إجباريّ'],
  [{ hasPhone: true, phone: '0944123456' }, ['phone'], 'أدخل رقم الهاتف مع رمز الدولة، مثل \u200e+963.'],
])('tells what a new account lacks: %j', (values, fields, message) => {
  const { error } = createUserFormSchema.safeParse(newUser(values));
  // With neither contact switched on, the same message stands under both switches.
  expect(error?.issues.map(({ path, message: told }) => [path[0], told])).toEqual(fields.map((f) => [f, message]));
});

it('sends of a new account only what is switched on', () => {
  // The address is invalid but switched off, so it is neither checked nor sent, and its
  // confirmation turns false. The roles go too, as no clinic is chosen.
  const values = { hasPhone: true, phone: '+963 944 123 456', email: 'no address', roles: ['doctor'] };
  expect(createUserFormSchema.parse(newUser(values))).toEqual({
    phone: '+963944123456',
    autoConfirmEmail: false,
    autoConfirmPhone: true,
    firstName: 'هالة',
    lastName: 'قبّاني',
    organization: { kind: 'none' },
  });
});

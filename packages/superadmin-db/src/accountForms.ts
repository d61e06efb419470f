/*
 * Describes what operators type into account forms and turns it into what the server takes. A form
 * keeps flat fields, with empty texts and switches; a refinement judges those that the chosen mode
 * or switch makes relevant, and a transform then builds the nested input. The server's schemas
 * take that nested input and, for clinic and roles, lay it out flat again to run the same check. A
 * rule changed in `checkOrganizationFields` therefore changes on both sides.
 */
import { MEMBER_ROLES, type MemberRole } from '@quorvelane/domain/permissions/roles';
import { TEXT_LIMITS } from '@quorvelane/domain/textLimits';
import { mobilePhoneSchema } from '@quorvelane/phone/mobilePhoneSchema';
import { z } from 'zod';

/*
 * The forms in which operators create and change accounts. The server checks the same rules again, since a request may
 * come from elsewhere than the forms.
 */

const LONG_NAME = 'الاسم طويل جدًّا';
/**
 * Trimming comes first, so a name of blanks fails as empty and the limit counts what is left.
 */
export const nameSchema = z.string().trim().min(1, 'هذا الحقل إجباريّ').max(TEXT_LIMITS.personName, LONG_NAME);
const WRONG_EMAIL = 'عنوان البريد الإلكتروني غير صحيح';
export const emailSchema = z
  .string()
  .trim()
  .toLowerCase()
  .pipe(z.email({ message: WRONG_EMAIL }).max(254, WRONG_EMAIL));
export const phoneSchema = mobilePhoneSchema;
/**
 * Not trimmed, unlike names and addresses: blanks are part of a password and count towards its
 * length.
 */
export const passwordSchema = z
  .string()
  .min(8, 'كلمة المرور قصيرة جدًّا (٨ محارف على الأقلّ)')
  .max(72, 'كلمة المرور طويلة جدًّا');
export const userIdSchema = z.uuid();
export const organizationIdSchema = z.uuid();
/**
 * A reason of blanks passes as an empty text, not as undefined.
 */
export const reasonSchema = z.string().trim().max(500).optional();

/** For values that forms keep as empty texts, and that are sent only if there is something in them. */
export const emptyToUndefined = <Value>(value: Value) =>
  typeof value === 'string' ? value.trim() || undefined : value;

export const userOrganizationRoleSchema = z.enum(MEMBER_ROLES);

/** Whether the user joins no clinic, an existing one, or a new one that is created for them. */
export const organizationModeSchema = z.enum(['none', 'existing', 'new']);
export type OrganizationMode = z.infer<typeof organizationModeSchema>;

/**
 * Plain fields rather than a schema, so that both forms can spread them into their own object. The
 * types are loose on purpose of the modes: an unused field may stay empty or null, and
 * `checkOrganizationFields` judges just what the mode needs.
 */
const clinicBlock = {
  organizationMode: organizationModeSchema,
  organizationId: z.string().nullable(),
  organizationName: z.string(),
  organizationDescription: z.string(),
  roles: z.array(userOrganizationRoleSchema),
};
type ClinicBlock = z.infer<z.ZodObject<typeof clinicBlock>>;

/**
 * The one method the checks need, so that any refinement can pass its context.
 */
type Issues = Pick<z.RefinementCtx, 'addIssue'>;

/** Checks the clinic and the user's roles there. Each error is shown under its field. */
export const checkOrganizationFields = (values: ClinicBlock, context: Issues): void => {
  const { organizationMode: mode, organizationId, organizationName, organizationDescription, roles } = values;
  // No clinic is fine for a new account. The form that assigns a clinic has to refuse this mode
  // itself.
  if (mode === 'none') return;
  const report = (field: keyof ClinicBlock, message: string) =>
    context.addIssue({ code: 'custom', path: [field], message });
  if (mode === 'existing' && !organizationId) report('organizationId', 'اختر عيادة');
  if (mode === 'new') {
    // Measures without outer blanks, since the name and description are sent trimmed: blanks
    // around a text that just fits do no harm.
    const isTooLong = (text: string, longest: number) => text.trim().length > longest;
    if (!organizationName.trim()) report('organizationName', 'اسم العيادة إجباريّ');
    if (isTooLong(organizationName, TEXT_LIMITS.clinicName)) report('organizationName', LONG_NAME);
    if (isTooLong(organizationDescription, TEXT_LIMITS.clinicDescription)) {
      report('organizationDescription', 'الوصف طويل جدًّا (١٠٠٠ محرف على الأكثر)');
    }
  }
  // Doesn't end the check: a new clinic without roles gets this error and the one about the
  // missing owner, both under `roles`.
  if (roles.length === 0) report('roles', 'اختر دورًا واحدًا على الأقلّ');
  const isOwner = roles.includes('owner');
  // The owner's role is required for a new clinic and refused for an existing one, so for an
  // existing clinic ['owner', 'admin'] fails although `admin` alone would pass.
  if (mode === 'new' && !isOwner) report('roles', 'لا يمكن إنشاء عيادة بلا مالك — المستخدم الجديد هو مالكها');
  if (mode === 'existing' && isOwner) {
    report('roles', 'لا يُمنح دور المالك لعيادة قائمة من هنا؛ نقل الملكية إجراء منفصل');
  }
};

/** The clinic as it is sent to the server. */
export const organizationInputSchema = z.discriminatedUnion('kind', [
  z.strictObject({ kind: z.literal('existing'), organizationId: organizationIdSchema }),
  z.strictObject({
    kind: z.literal('new'),
    name: nameSchema,
    description: z.string().trim().max(TEXT_LIMITS.clinicDescription).optional(),
  }),
]);
export type OrganizationInput = z.infer<typeof organizationInputSchema>;

/**
 * Null stands for no clinic. The new account turns it into the kind `none`; the assigning form has
 * refused that mode before its transform runs, which is why its cast holds.
 */
const toOrganizationInput = (values: ClinicBlock): OrganizationInput | null => {
  const { organizationMode: mode, organizationId, organizationName, organizationDescription } = values;
  if (mode === 'none') return null;
  // The empty text is there for the type: the check has already reported a missing id, and a
  // transform doesn't run after an error.
  if (mode === 'existing') return { kind: 'existing', organizationId: organizationId ?? '' };
  // Blanks become undefined, and spreading undefined adds no key, so an empty description is left
  // out altogether.
  const description = emptyToUndefined(organizationDescription);
  return { kind: 'new', name: organizationName.trim(), ...(description && { description }) };
};

/**
 * Left untouched, the form fails under `organizationId` and `roles`. `checkAssignment` also takes
 * these values for fields that the server's input doesn't have.
 */
export const ASSIGN_TO_ORGANIZATION_FORM_DEFAULTS: ClinicBlock = {
  organizationMode: 'existing',
  organizationId: null,
  organizationName: '',
  organizationDescription: '',
  roles: [],
};

export const assignToOrganizationFormSchema = z
  .object(clinicBlock)
  .superRefine((values, context) => {
    // The shared check would let `none` through, but here there would be nothing to assign, so the
    // mode itself gets the error.
    if (values.organizationMode !== 'none') return checkOrganizationFields(values, context);
    const message = 'اختر عيادة موجودة أو أنشئ عيادة جديدة';
    context.addIssue({ code: 'custom', path: ['organizationMode'], message });
  })
  .transform((values) => ({ organization: toOrganizationInput(values) as OrganizationInput, roles: values.roles }));

/**
 * The texts are unchecked strings here, so that a half-typed address doesn't block the form while
 * its switch is off.
 */
const contactBlock = {
  hasEmail: z.boolean(),
  hasPhone: z.boolean(),
  email: z.string(),
  phone: z.string(),
  /** A contact that counts as confirmed lets its owner sign in at once. */
  autoConfirmEmail: z.boolean(),
  autoConfirmPhone: z.boolean(),
};
type ContactBlock = z.infer<z.ZodObject<typeof contactBlock>>;

/** Checks the e-mail address and the phone number, each only if it is switched on. */
const checkContacts = ({ hasEmail, hasPhone, email, phone }: ContactBlock, context: Issues): void => {
  const report = (field: keyof ContactBlock, message: string) =>
    context.addIssue({ code: 'custom', path: [field], message });
  // Neither switch alone is at fault, so both show the message. The two checks further down are
  // then skipped, as each needs its switch.
  if (!hasEmail && !hasPhone) {
    for (const field of ['hasEmail', 'hasPhone'] as const) report(field, 'اختر بريدًا إلكترونيًّا أو رقم هاتف على الأقلّ');
  }
  // Tells a blank field from a wrong one: ' ' gets the message for a missing value, 'hala@' the
  // schema's own. Just the first issue is shown, so a field has one error at most from here.
  const judge = (field: 'email' | 'phone', text: string, schema: z.ZodType, missing: string) => {
    const { error } = schema.safeParse(text.trim());
    if (error) report(field, text.trim() ? (error.issues[0]?.message ?? missing) : missing);
  };
  if (hasEmail) judge('email', email, emailSchema, 'البريد الإلكتروني إجباريّ');
  if (hasPhone) judge('phone', phone, phoneSchema, 'رقم الهاتف إجباريّ');
};

/** A new account, with a clinic or without one. */
export const createUserFormSchema = z
  .object({ ...contactBlock, firstName: nameSchema, lastName: nameSchema, ...clinicBlock })
  .superRefine((values, context) => {
    // Both checks run, so errors of contacts and clinic appear together. The transform relies on
    // them: its `parse` calls would throw on a bad contact, but it isn't reached once an issue is
    // reported.
    checkContacts(values, context);
    checkOrganizationFields(values, context);
  })
  .transform(({ hasEmail, hasPhone, firstName, lastName, ...values }) => ({
    ...(hasEmail && { email: emailSchema.parse(values.email) }),
    ...(hasPhone && { phone: phoneSchema.parse(values.phone) }),
    autoConfirmEmail: hasEmail && values.autoConfirmEmail,
    autoConfirmPhone: hasPhone && values.autoConfirmPhone,
    firstName,
    lastName,
    organization: toOrganizationInput(values) ?? { kind: 'none' as const },
    ...(values.organizationMode !== 'none' && { roles: values.roles }),
  }));

/**
 * The flat fields as the form holds them, before the transform; the type below is what comes out
 * of it.
 */
export type CreateUserFormValues = z.input<typeof createUserFormSchema>;
export type CreateUserInput = z.output<typeof createUserFormSchema>;

/**
 * Confirmation is on from the start but has no effect until its contact is switched on, as the
 * transform joins the two. The mode must come after the spread, which would otherwise set it to
 * `existing`.
 */
export const CREATE_USER_FORM_DEFAULTS: CreateUserFormValues = {
  hasEmail: false,
  hasPhone: false,
  email: '',
  phone: '',
  autoConfirmEmail: true,
  autoConfirmPhone: true,
  firstName: '',
  lastName: '',
  ...ASSIGN_TO_ORGANIZATION_FORM_DEFAULTS,
  organizationMode: 'none',
};

/**
 * Lays the nested clinic out as form fields, so that the role rules exist once. The description
 * isn't passed on: `organizationInputSchema` has already held it to its limit.
 */
const checkAssignment = (organization: OrganizationInput, roles: MemberRole[], context: Issues): void =>
  checkOrganizationFields(
    {
      ...ASSIGN_TO_ORGANIZATION_FORM_DEFAULTS,
      ...(organization.kind === 'existing'
        ? { organizationMode: 'existing', organizationId: organization.organizationId }
        : { organizationMode: 'new', organizationName: organization.name }),
      roles,
    },
    context,
  );

/** Checks clinic and roles on the server, by the same rules as the form. */
export const assignmentSchema = z
  .object({ organization: organizationInputSchema, roles: z.array(userOrganizationRoleSchema) })
  .superRefine(({ organization, roles }, context) => checkAssignment(organization, roles, context));

/** A new account as it is sent to the server. */
export const createUserSchema = z
  .object({
    email: emailSchema.optional(),
    phone: phoneSchema.optional(),
    autoConfirmEmail: z.boolean(),
    autoConfirmPhone: z.boolean(),
    firstName: nameSchema,
    lastName: nameSchema,
    organization: z.union([z.strictObject({ kind: z.literal('none') }), organizationInputSchema]),
    roles: z.array(userOrganizationRoleSchema).default([]),
  })
  .refine(({ email, phone }) => email || phone)
  .superRefine(({ organization, roles }, context) => {
    // The kind `none` has no counterpart in `checkAssignment`, and needs no roles: they default to
    // an empty list.
    if (organization.kind !== 'none') checkAssignment(organization, roles, context);
  });

export const updateProfileFormSchema = z.object({
  firstName: nameSchema,
  lastName: nameSchema,
  completeOnboarding: z.boolean(),
});
export const changeEmailFormSchema = z.object({ email: emailSchema, autoConfirm: z.boolean() });
export const setPhoneFormSchema = z.object({ phone: phoneSchema, autoConfirm: z.boolean() });
/**
 * Compares the two texts exactly as typed and shows a mismatch under the confirmation. The
 * transform then drops the confirmation, so the password alone is handed over.
 */
export const setPasswordFormSchema = z
  .object({ password: passwordSchema, passwordConfirmation: z.string() })
  .refine(({ password, passwordConfirmation }) => password === passwordConfirmation, {
    path: ['passwordConfirmation'],
    message: 'كلمتا المرور غير متطابقتين',
  })
  .transform(({ password }) => ({ password }));

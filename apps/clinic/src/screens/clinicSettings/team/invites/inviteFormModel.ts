/*
 * Holds the state, texts and rules of the form that invites a colleague, without rendering
 * anything. Values start from the defaults, pass a zod schema for the choice of role and contacts
 * and one validator for each text field, and end as the request that `toCreateInviteInput` builds.
 * Schema and validators exist once for each grammatical gender of the reader, so repeated renders
 * get the same objects. The e-mail and phone validators also read the mode and the contact
 * switches from the form's state, so their errors can become obsolete without a change of their
 * own text; `revalidateContactFields` brings them up to date.
 */
import type { ColleagueRole, MemberRole } from '@quorvelane/domain/permissions';
import type { SpokenGender } from '@quorvelane/domain/spokenGender';
import type { PermissionFormValues } from '@quorvelane/domain/teamPolicies';
import { isPlausibleEmail } from '@quorvelane/domain/teamPolicies';
import { TEXT_LIMITS } from '@quorvelane/domain/textLimits';
import { z } from 'zod';
import { forReader, type GenderedText, gendered, type ReaderGender, readsFeminine } from '#/library/user/gendered';
import {
  formForGender,
  HONORIFICS,
  type HonorificKey,
  type HonorificTitle,
  honorificsForRole,
} from '#/records/team/honorifics';

export type CreateInviteFormValues = {
  role?: MemberRole;
  name: string;
  /** The title, which also implies the invited person's gender. */
  honorific: HonorificKey | '';
  /** Absent if the permissions of the role are unchanged. */
  permissionFormValues?: PermissionFormValues;
  /** Whether the person is invited by e-mail address or phone number, or joins with a code. */
  mode: 'contact' | 'code';
  /**
   * The switches decide whether a contact counts, not the texts. An address typed before its
   * switch was turned off may stay in `email`, but is neither validated nor sent.
   */
  hasEmail: boolean;
  hasPhone: boolean;
  email: string;
  phone: string;
};

/**
 * A new form asks for an e-mail address: `hasEmail` is on while `email` is empty, so validation
 * fails until it is filled in, switched off or made irrelevant by the mode `code`.
 */
export const CREATE_INVITE_FORM_DEFAULTS: CreateInviteFormValues = {
  role: undefined,
  name: '',
  honorific: '',
  permissionFormValues: undefined,
  mode: 'contact',
  hasEmail: true,
  hasPhone: false,
  email: '',
  phone: '',
};

export type InviteRoleOption = {
  role: ColleagueRole;
  enabled: boolean;
  /** Why the inviter can't assign the role. */
  reason?: string;
};

/**
 * Null stands for what was left open. `metadata` is null when the role's own permissions apply,
 * and a contact of kind `code` carries no address at all.
 */
export type CreateInviteInput = {
  organizationId: string;
  role: MemberRole;
  metadata: { formValues: PermissionFormValues } | null;
  name: string | null;
  title: HonorificTitle | null;
  gender: SpokenGender | null;
  contact: { kind: 'code' } | { kind: 'known'; email?: string; phone?: string };
};

/**
 * `satisfies` checks each entry but keeps the literal keys, by which `clearedContactCopy` picks
 * its text. The `{contact}` placeholder must stay in both genders of the texts about removed
 * contacts.
 */
export const INVITE_FORM_COPY = {
  pickRole: gendered('اختر دور العضو الجديد.', 'اختاري دور العضو الجديد.'),
  contactRequired: gendered('اختر البريد الإلكتروني أو رقم الهاتف.', 'اختاري البريد الإلكتروني أو رقم الهاتف.'),
  nameRequired: gendered('اكتب اسم العضو الجديد.', 'اكتبي اسم العضو الجديد.'),
  pickTitle: gendered('اختر اللقب قبل الاسم.', 'اختاري اللقب قبل الاسم.'),
  emailRequired: gendered('اكتب البريد الإلكتروني.', 'اكتبي البريد الإلكتروني.'),
  phoneRequired: gendered('اكتب رقم الهاتف.', 'اكتبي رقم الهاتف.'),
  roleExceedsInviter: 'لا يمكنك دعوة عضو بصلاحيات أوسع من صلاحياتك.',
  noRoleAssignableSubtitle: gendered(
    'كلّ دور يمكن منحه في دعوة صلاحياته أوسع من صلاحياتك. اطلب من مالك العيادة دعوة العضو الجديد.',
    'كلّ دور يمكن منحه في دعوة صلاحياته أوسع من صلاحياتك. اطلبي من مالك العيادة دعوة العضو الجديد.',
  ),
  reviewPermissions: gendered(
    'راجع ما سيتمكّن العضو الجديد من رؤيته وفعله، وعدّل ما يلزم.',
    'راجعي ما سيتمكّن العضو الجديد من رؤيته وفعله، وعدّلي ما يلزم.',
  ),
  editEmailCleared: gendered(
    'حُذف البريد {contact} من الدعوة، لأنّ من أضافه لا يملك كلّ الصلاحيات التي تمنحها الآن. أضفه مجدّدًا إن كان صحيحًا.',
    'حُذف البريد {contact} من الدعوة، لأنّ من أضافه لا يملك كلّ الصلاحيات التي تمنحها الآن. أضيفيه مجدّدًا إن كان صحيحًا.',
  ),
  editPhoneCleared: gendered(
    'حُذف الرقم {contact} من الدعوة، لأنّ من أضافه لا يملك كلّ الصلاحيات التي تمنحها الآن. أضفه مجدّدًا إن كان صحيحًا.',
    'حُذف الرقم {contact} من الدعوة، لأنّ من أضافه لا يملك كلّ الصلاحيات التي تمنحها الآن. أضيفيه مجدّدًا إن كان صحيحًا.',
  ),
  editEmailClearedUnknownSetter: gendered(
    'حُذف البريد {contact} من الدعوة بعد تغيير صلاحياتها. أضفه مجدّدًا إن كان صحيحًا.',
    'حُذف البريد {contact} من الدعوة بعد تغيير صلاحياتها. أضيفيه مجدّدًا إن كان صحيحًا.',
  ),
  editPhoneClearedUnknownSetter: gendered(
    'حُذف الرقم {contact} من الدعوة بعد تغيير صلاحياتها. أضفه مجدّدًا إن كان صحيحًا.',
    'حُذف الرقم {contact} من الدعوة بعد تغيير صلاحياتها. أضيفيه مجدّدًا إن كان صحيحًا.',
  ),
} satisfies Record<string, GenderedText>;

/**
 * Two genders meet in this question: the reader's decides the verb, the invited person's the
 * pronoun. Hence the inner choice is made twice, once for each form of the verb.
 */
export const howToInviteQuestion = (reader: ReaderGender, invitee: SpokenGender | null) =>
  forReader(
    gendered(
      formForGender(invitee, 'كيف تريد دعوته؟', 'كيف تريد دعوتها؟'),
      formForGender(invitee, 'كيف تريدين دعوته؟', 'كيف تريدين دعوتها؟'),
    ),
    reader,
  );

/** Explains why the server removed a contact from an invitation. */
export const clearedContactCopy = (
  kind: string,
  reason: string | null | undefined,
  reader: ReaderGender,
  contact: string,
) => {
  // Every other reason, also null or one that is unknown here, leads to the text that says nothing
  // about who added the contact.
  const isSetterKnown = reason === 'setter_lacks_rights';
  const text =
    kind === 'email'
      ? INVITE_FORM_COPY[isSetterKnown ? 'editEmailCleared' : 'editEmailClearedUnknownSetter']
      : INVITE_FORM_COPY[isSetterKnown ? 'editPhoneCleared' : 'editPhoneClearedUnknownSetter'];
  return forReader(text, reader).replace('{contact}', () => contact);
};

/**
 * Checks only that a role or title is a string, not that it is a known one. An empty role passes
 * here and is caught by `!role` in the refinement, while an empty title is left to
 * `honorificFieldValidator`.
 */
const isText = (value: unknown) => typeof value === 'string';

export const buildCreateInviteFormSchema = (reader: ReaderGender) => {
  const contactRequired = forReader(INVITE_FORM_COPY.contactRequired, reader);
  const pickRole = forReader(INVITE_FORM_COPY.pickRole, reader);
  // `permissionFormValues` isn't listed, and zod drops unlisted keys from its output, so a parsed
  // result can't replace the form's own values when the request is built.
  return z
    .object({
      role: z.custom<MemberRole>(isText).optional(),
      name: z.string(),
      honorific: z.custom<HonorificKey | ''>(isText),
      mode: z.enum(['contact', 'code']),
      hasEmail: z.boolean(),
      hasPhone: z.boolean(),
      email: z.string(),
      phone: z.string(),
    })
    .superRefine(({ role, mode, hasEmail, hasPhone }, { addIssue }) => {
      // Doesn't return, so that a missing role and a missing contact are reported together.
      if (!role) addIssue({ code: 'custom', path: ['role'], message: pickRole });
      if (mode === 'code' || hasEmail || hasPhone) return;
      // Either switch would solve the problem, so both get the message: with mode `contact` and
      // both switches off, there is one issue at `hasEmail` and one at `hasPhone`.
      for (const path of ['hasEmail', 'hasPhone']) addIssue({ code: 'custom', path: [path], message: contactRequired });
    });
};

type Contacts = Pick<CreateInviteFormValues, 'hasEmail' | 'hasPhone'> & { mode?: CreateInviteFormValues['mode'] };
type ValidatedField = { value: string; fieldApi: { form: { state: { values: Contacts } } } };

/**
 * Measures the trimmed name, as it is later sent, so surrounding spaces don't count towards the
 * limit. A name of exactly `TEXT_LIMITS.personName` characters still passes.
 */
export const nameFieldValidator = ({ value }: Pick<ValidatedField, 'value'>, reader: ReaderGender) => {
  const name = value.trim();
  if (!name) return forReader(INVITE_FORM_COPY.nameRequired, reader);
  return name.length > TEXT_LIMITS.personName ? 'الاسم طويل جدًا.' : undefined;
};

export const honorificFieldValidator = ({ value }: Pick<ValidatedField, 'value'>, reader: ReaderGender) =>
  value ? undefined : forReader(INVITE_FORM_COPY.pickTitle, reader);

/** Whether a contact is required. The form for editing has no `mode`: it shows only contacts that can be added. */
const isAsked = ({ fieldApi }: ValidatedField, contact: 'hasEmail' | 'hasPhone') => {
  const { values } = fieldApi.form.state;
  // Without a mode the comparison holds too, which leaves the decision to the switch alone.
  return values.mode !== 'code' && values[contact];
};

export const emailFieldValidator = (field: ValidatedField, reader: ReaderGender) => {
  if (!isAsked(field, 'hasEmail')) return undefined;
  // Comes before the check of the format, so that a blank field is called missing rather than
  // incorrect.
  if (!field.value.trim()) return forReader(INVITE_FORM_COPY.emailRequired, reader);
  return isPlausibleEmail(field.value) ? undefined : 'البريد الإلكتروني غير صحيح.';
};

/**
 * Only presence is checked here; the format of the number is not.
 */
export const phoneFieldValidator = (field: ValidatedField, reader: ReaderGender) =>
  isAsked(field, 'hasPhone') && !field.value.trim() ? forReader(INVITE_FORM_COPY.phoneRequired, reader) : undefined;

const rulesFor = (reader: ReaderGender) => ({
  schema: buildCreateInviteFormSchema(reader),
  fields: {
    name: (field: Pick<ValidatedField, 'value'>) => nameFieldValidator(field, reader),
    honorific: (field: Pick<ValidatedField, 'value'>) => honorificFieldValidator(field, reader),
    email: (field: ValidatedField) => emailFieldValidator(field, reader),
    phone: (field: ValidatedField) => phoneFieldValidator(field, reader),
  },
});

// Created once: with new validators at each render, the form would validate itself each time.
const feminine = rulesFor('female');
/**
 * Null stands for every reader whom `readsFeminine` doesn't accept.
 */
const masculine = rulesFor(null);

export const createInviteFormSchemaFor = (reader: ReaderGender) =>
  (readsFeminine(reader) ? feminine : masculine).schema;

export const inviteFieldValidators = (reader: ReaderGender) => (readsFeminine(reader) ? feminine : masculine).fields;

/**
 * The small part of a form that is needed here. Names are typed `never` because a function that
 * accepts any particular set of names also accepts `never`, so forms with different fields all
 * fit.
 */
type RevalidatedForm = {
  getFieldInfo: (name: never) => { instance: unknown };
  getFieldMeta: (name: never) => { isTouched: boolean; errors: readonly unknown[] } | undefined;
  validateField: (name: never, cause: 'blur' | 'submit') => unknown;
};

/** Validates the contacts again after the choice between them has changed, which may make their errors obsolete. */
export const revalidateContactFields = (form: RevalidatedForm) => {
  for (const name of ['email', 'phone'] as never[]) {
    const meta = form.getFieldMeta(name);
    // Skips fields that aren't mounted, and those that are untouched and without errors, so that
    // turning on a switch doesn't at once complain about an address nobody has had time to type.
    if (!form.getFieldInfo(name).instance || !(meta?.isTouched || meta?.errors.length)) continue;
    void form.validateField(name, 'blur');
    // Also checks the schema of the form, which requires one of the contacts.
    void form.validateField(name, 'submit');
  }
};

/**
 * Keeps the title only if the new role offers it too. Otherwise it becomes empty, and
 * `honorificFieldValidator` asks for a new choice.
 */
export const honorificAfterRoleChange = (
  honorific: CreateInviteFormValues['honorific'],
  role: string | null | undefined,
): CreateInviteFormValues['honorific'] => (honorific && honorificsForRole(role).includes(honorific) ? honorific : '');

const knownContact = ({ hasEmail, hasPhone, ...typed }: CreateInviteFormValues) => {
  const email = hasEmail && typed.email.trim();
  const phone = hasPhone && typed.phone.trim();
  return { kind: 'known' as const, ...(email && { email }), ...(phone && { phone }) };
};

export const toCreateInviteInput = (values: CreateInviteFormValues, organizationId: string): CreateInviteInput => {
  const { role, name, honorific, permissionFormValues, mode } = values;
  // The schema already refuses a form without a role; this guard also narrows the type for the
  // request below.
  if (!role) throw new Error('role is required');
  // Title and gender come from the same entry, so they are either both taken from the chosen title
  // or both null.
  const { title, gender } = honorific ? HONORIFICS[honorific] : { title: null, gender: null };
  return {
    organizationId,
    role,
    metadata: permissionFormValues ? { formValues: permissionFormValues } : null,
    name: name.trim() || null,
    title,
    gender,
    contact: mode === 'code' ? { kind: 'code' } : knownContact(values),
  };
};

/*
 * Holds the Arabic words for resources, actions, refusal reasons and permission rules as plain
 * lookup tables. The names for sentences are typed by `Resource`, so the compiler demands an entry
 * for every resource. The heading labels start as a copy of them and replace three entries, which
 * works because later keys win over the spread; a changed sentence name therefore changes the
 * heading too, except for those three. The other tables accept any string as key, so a missing
 * entry shows up as undefined at run time and not as a type error.
 */
import type { Resource } from './registry.ts';

/** The names of resources in sentences about a member, such as "manages his appointments". */
export const RESOURCE_NAMES_IN_SUMMARIES: Readonly<Record<Resource, string>> = {
  patients: 'المرضى',
  patient_labels: 'وسوم المرضى',
  own_appointments: 'مواعيده',
  non_own_appointments: 'مواعيد الزملاء',
  own_treatments: 'معالجاته',
  non_own_treatments: 'معالجات الزملاء',
  treatment_labels: 'وسوم المعالجات',
  treatment_types: 'الخدمات',
  patient_intake_forms: 'نماذج المرضى',
  treatment_forms: 'نماذج المعالجات',
  own_transactions: 'معاملاته المالية',
  non_own_transactions: 'معاملات الزملاء المالية',
  expense_categories: 'فئات النفقات',
  org_expenses: 'النفقات العامة',
  own_org_expenses: 'نفقاته العامة',
  non_own_org_expenses: 'النفقات العامة للزملاء',
  insights: 'الإحصائيات',
  team_members: 'أعضاء الفريق',
  team_member_permissions: 'صلاحيات الأعضاء',
  chairs: 'الكراسي',
  organization_settings: 'إعدادات العيادة',
  org_backups: 'النسخ الاحتياطية',
  own_tasks: 'المهام الخاصة بي',
  non_own_tasks: 'مهام الآخرين',
  audit_logs: 'سِجلّ التغييرات',
  labs: 'المخابر',
  wallet_balancing: 'المحافظ',
  wallets: 'المحافظ المخصّصة',
  wallet_transfers: 'التحويل بين المحافظ',
};

/** The names of resources as headings above their actions, or before a single action. */
export const RESOURCE_LABEL_AR: Readonly<Record<string, string>> = {
  ...RESOURCE_NAMES_IN_SUMMARIES,
  own_tasks: 'مهامه',
  non_own_tasks: 'مهام الزملاء',
  wallet_balancing: 'أرصدة المحافظ',
};

/**
 * Different actions may share a word: `view` and `read` read the same, as do `edit` and `write`. A
 * label therefore can't be turned back into its action. The words are nouns that follow a resource
 * label, as in "المرضى — الأرشفة", so a new entry should fit that place. An action without an
 * entry appears under its raw key in the lists of changed permissions.
 */
export const ACTION_LABEL_AR: Readonly<Record<string, string>> = {
  view: 'الاطّلاع',
  read: 'الاطّلاع',
  read_basic: 'الاطّلاع على الأساسيات',
  read_extra: 'الاطّلاع على التفاصيل',
  add: 'الإضافة',
  edit: 'التعديل',
  write: 'التعديل',
  edit_financials: 'تعديل المبالغ',
  cancel_or_restore: 'الإلغاء والاستعادة',
  archive: 'الأرشفة',
  delete: 'الحذف',
  deposit: 'الإيداع',
  withdraw: 'السحب',
};

/** Why a member's permissions, or one of them, can't be changed. */
export const POLICY_REASON_AR: Readonly<Record<string, string>> = {
  OWNER_CANNOT_HAVE_OVERRIDES: 'يملك المالك كل الصلاحيات، ولا يمكن تقييدها.',
  CANNOT_EDIT_SELF_PERMISSIONS: 'لا يمكن لأي عضو تعديل صلاحياته بنفسه. يستطيع ذلك مالك العيادة.',
  TEAM_MEMBERS_READ_REQUIRED: 'يتطلّب ذلك صلاحية الاطّلاع على أعضاء الفريق.',
  TEAM_MEMBER_PERMISSIONS_READ_REQUIRED: 'يتطلّب ذلك صلاحية الاطّلاع على صلاحيات الأعضاء.',
  TEAM_MEMBER_PERMISSIONS_WRITE_REQUIRED: 'يتطلّب ذلك صلاحية تعديل صلاحيات الأعضاء.',
  TEAM_MEMBER_PERMISSIONS_OWNER_ONLY: 'لا يمنح هذه الصلاحية إلا مالك العيادة.',
  DELEGATION_LIMIT_NOT_HELD: 'لا يمكن منح صلاحية غير متاحة لك.',
  OWNER_HAS_ALL: 'يملك المالك كل الصلاحيات دائمًا.',
};

/** Why a combination of permissions is not allowed: one of them needs another. */
export const DIFF_RULE_CODE_AR: Readonly<Record<string, string>> = {
  MUTATION_REQUIRES_READ: 'لا يمكن منح صلاحية الإضافة أو التعديل أو الحذف دون صلاحية الاطّلاع.',
  READ_EXTRA_REQUIRES_BASIC: 'لا يمكن الاطّلاع على التفاصيل دون الاطّلاع على الأساسيات.',
  ADD_REQUIRES_EDIT: 'لا يمكن منح صلاحية الإضافة دون صلاحية التعديل.',
  EDIT_FINANCIALS_REQUIRES_EDIT: 'لا يمكن منح صلاحية تعديل المبالغ دون صلاحية التعديل.',
  OWN_WORK_REQUIRES_PATIENTS_VIEW: 'لا يمكن إضافة المواعيد والمعالجات دون الاطّلاع على المرضى.',
};

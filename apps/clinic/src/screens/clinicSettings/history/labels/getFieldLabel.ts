/*
 * Names the columns of the clinic's tables in Arabic and decides which of them the history shows.
 * A label is looked for under the table first and then among the labels common to all tables.
 * Having a label is also what makes a column visible, unless `HIDDEN_DIFF_FIELDS` has it, so
 * adding one here does more than change a text. `getFieldLabel` still answers for a column without
 * a label, with a general text, so callers that want to leave such columns out have to ask
 * `isShownField`. `referencedTable` is independent of the labels and reads the table descriptions.
 */
import { HIDDEN_DIFF_FIELDS } from '@quorvelane/domain/auditEntries';
import { describe, isTableName } from '@quorvelane/domain/tables';
import { CLINIC_PREFERENCE_COPY } from '#/components/preferences/clinicPreferenceCopy';
import { PRICING_UNIT_LABEL } from '#/records/services/unitPricing';
import { TOOTH_NUMBERING_COPY } from '#/records/teeth/numberingChoice/toothNumberingTexts';

/**
 * Column names mapped to their labels. The keys are plain strings, so the compiler doesn't notice
 * a misspelt column: its label is just not found, and the column drops out of the history. In
 * `LABELS`, an entry holds for each table with a column of that name and shows it there, so a name
 * that means different things in different tables belongs in `OWN_LABELS`.
 */
type Labels = Readonly<Record<string, string>>;

/** Labels by column, for all tables that have none of their own in `OWN_LABELS`. */
const LABELS: Labels = {
  name: 'الاسم',
  first_name: 'الاسم الأول',
  last_name: 'الكنية',
  gender: 'الجنس',
  title: 'اللقب',
  date_of_birth: 'تاريخ الميلاد',
  email: 'البريد الإلكتروني',
  address: 'العنوان',
  phone_numbers: 'أرقام الهاتف',
  note: 'ملاحظات',
  notes: 'ملاحظات',
  description: 'الوصف',
  reason: 'السبب',
  status: 'الحالة',
  kind: 'النوع',
  type: 'النوع',
  label: 'الاسم',
  hex_color: 'اللون',
  color: 'اللون',
  locale: 'اللغة',
  created_at: 'تاريخ الإضافة',
  updated_at: 'تاريخ آخر تعديل',
  archived_at: 'تاريخ الأرشفة',
  disabled_at: 'تاريخ التعطيل',

  amount: 'المبلغ',
  currency: 'العملة',
  default_amount: 'السعر',
  default_currency: 'عملة السعر',
  preferred_display_currency: 'العملة المقبوضة',
  unit: PRICING_UNIT_LABEL,
  paid_at: 'تاريخ الدفع',
  due_at: 'تاريخ الاستحقاق',
  wallet_id: 'المحفظة',
  payment_group_id: 'الدفعة',
  transaction_id: 'المعاملة',

  starts_at: 'البداية',
  ends_at: 'النهاية',
  start_date: 'أول يوم',
  end_date: 'آخر يوم',
  is_all_day: 'كامل اليوم',
  day_of_week: 'اليوم',
  preferred_day_period: 'الوقت المفضّل',
  default_duration_minutes: 'المدة بالدقائق',

  patient_profile_id: 'المريض',
  patient_profile_label_id: 'الوسم',
  patient_appointment_id: 'الموعد',
  treatment_id: 'المعالجة',
  treatment_label_id: 'الوسم',
  treatment_type_id: 'الخدمة',
  treatment_type_organization_customization_id: 'الخدمة',
  treatment_type_organization_customizations_id: 'الخدمة',
  treatment_type_step_id: 'الخطوة',
  tooth_id: 'السن',
  category_id: 'الفئة',
  expense_category_id: 'الفئة',
  lab_id: 'المخبر',
  lab_service_id: 'الخدمة المخبرية',
  lab_work_item_id: 'العمل المخبري',
  assigned_chair_id: 'الكرسي',
  assigned_organization_member_id: 'الطبيب',
  organization_association_id: 'العضو',
  member_id: 'العضو',
  payee_organization_association_id: 'العضو',
  created_by_member_id: 'أضافها',
  created_by_organization_member_id: 'أضافها',
  changed_by_member_id: 'غيّرها',
  file_id: 'الملف',
  todo_id: 'المهمة',
  form_template_id: 'النموذج',
  form_template_version_id: 'النموذج',
};

/**
 * Shared by the two tables of phone numbers, so a change here alters both. `patient_phone_numbers`
 * takes it as it is, and `org_phone_numbers` adds a label for `verified_at`. `LABELS` has no entry
 * for `value`, because the name alone doesn't say what is meant: in `treatment_discounts` it is
 * the discount.
 */
const PHONE: Labels = { value: 'رقم الهاتف' };

/** Labels by table and column, as in the table's form. */
const OWN_LABELS: Readonly<Record<string, Labels>> = {
  organizations: {
    name: 'اسم العيادة',
    country: 'البلد',
    city: 'المدينة',
    latitude: 'خط العرض على الخريطة',
    longitude: 'خط الطول على الخريطة',
    location_source: 'مصدر الموقع',
    timezone: 'المنطقة الزمنية',
    show_public_treatment_types: 'إظهار الخدمات الشائعة',
    simulation: 'نوع العيادة',
    deletion_scheduled_for: 'موعد حذف العيادة',
    banned_at: 'تاريخ حظر العيادة',
  },
  organization_preferences: {
    hour_cycle: CLINIC_PREFERENCE_COPY.hourCycle.title,
    numbering_system: CLINIC_PREFERENCE_COPY.numberingSystem.title,
    currency_display_preference: CLINIC_PREFERENCE_COPY.currencyDisplay.title,
    primary_hex_color: CLINIC_PREFERENCE_COPY.primaryColor.title,
    tooth_numbering_system: TOOTH_NUMBERING_COPY.title,
    enabled_currencies: 'العملات المستخدمة',
    wallet_include_credits: 'احتساب أرصدة المرضى في المحافظ',
    reminders_enabled: 'إرسال تذكيرات المواعيد',
    reminders_lead_hours: 'ساعات التذكير قبل الموعد',
    preferred_reminders_message_phone_number_id: 'رقم الهاتف في التذكيرات',
  },
  org_phone_numbers: { ...PHONE, verified_at: 'تاريخ توثيق الرقم' },
  user_organization_associations: { roles: 'الدور' },
  user_organization_invites: {
    invited_email: 'البريد الإلكتروني',
    invited_phone: 'رقم الهاتف',
    invited_name: 'اسم العضو الجديد',
    invited_title: 'اللقب',
    invited_gender: 'الجنس',
    roles: 'الدور',
    status_updated_at: 'تاريخ تغيّر الحالة',
    code_expires_at: 'انتهاء صلاحية الرمز',
    expires_at: 'انتهاء صلاحية الدعوة',
  },
  permission_overrides: { on: 'القسم', action: 'الصلاحية', effect: 'القرار' },
  user_profiles: { last_name: 'اسم العائلة', avatar_file_id: 'الصورة الشخصية' },
  member_availability_sharing: { enabled: 'مشاركة الدوام' },

  patient_profiles: {
    org_local_id: 'رقم الملف',
    agreed_to_reminders_at: 'الموافقة على التذكيرات',
    reminders_opted_out_at: 'إيقاف التذكيرات',
  },
  patient_phone_numbers: PHONE,
  patient_appointments: { canceled_at: 'تاريخ الإلغاء' },
  patient_appointment_status_events: { from_status: 'الحالة السابقة', to_status: 'الحالة الجديدة' },
  patient_appointment_reminder_sends: {
    channel: 'وسيلة الإرسال',
    template: 'نص الرسالة',
    error: 'سبب التعذّر',
    sent_at: 'وقت الإرسال',
  },
  patient_documents: { name: 'اسم الملف', mime_type: 'نوع الملف', taken_at: 'تاريخ الالتقاط' },
  files: { mime_type: 'نوع الملف', deleted_at: 'تاريخ الحذف' },

  treatments: {
    starts_at: 'تاريخ البدء',
    ends_at: 'تاريخ الانتهاء',
    assigned_organization_member_id: 'الطبيب المعالج',
    assigned_organization_member_profit_share: 'نسبة الأرباح',
    assigned_organization_member_expense_share: 'نسبة النفقات',
  },
  treatment_notes: { body: 'الملاحظة' },
  treatment_discounts: { type: 'نوع الخصم', value: 'الخصم' },
  treatment_types: { restrictions: 'الأسنان المناسبة' },
  treatment_type_organization_customizations: { amount: 'السعر', currency: 'عملة السعر', archived: 'مؤرشفة' },
  treatment_type_steps: { name: 'اسم الخطوة' },

  wallets: { name: 'اسم المحفظة' },
  default_wallet_names: { name: 'اسم المحفظة' },
  wallet_bank_details: {
    bank_name: 'اسم البنك',
    account_holder: 'اسم صاحب الحساب',
  },
  currency_rates: {
    one_of_currency: 'العملة',
    equals_x_of_currency: 'مقابل',
    buy_rate: 'سعر الشراء',
    sell_rate: 'سعر المبيع',
    source: 'المصدر',
    timestamp: 'وقت السعر',
  },

  labs: { name: 'اسم المخبر' },
  lab_services: { name: 'اسم الخدمة المخبرية' },
  lab_work_items: {
    name: 'اسم العمل',
    amount: 'التكلفة',
    sent_to_lab_at: 'تاريخ الإرسال للمخبر',
    received_by_lab_at: 'تاريخ استلام المخبر',
    completed_at: 'تاريخ الانتهاء',
  },

  todos: {
    description: 'اسم المهمة',
    assigned_organization_member_id: 'المُكلّف بها',
    due_at: 'موعد الوجوب',
    due_date: 'تاريخ الوجوب',
    due_is_all_day: 'كامل اليوم',
    completed_at: 'تاريخ الإنجاز',
  },
  todo_reminders: { remind_at: 'وقت التذكير' },
  member_blocked_times: { reason: 'سبب عدم التوفر' },

  form_templates: { name: 'اسم النموذج' },
  form_template_versions: { questionnaire_json: 'الأسئلة' },
  filled_forms: { response_json: 'الإجابات', finalized_at: 'تاريخ الاعتماد' },
  backup_records: {
    destination_type: 'مكان الحفظ',
    trigger_type: 'طريقة البدء',
    download_available: 'يمكن تنزيلها',
    table_count: 'عدد الجداول',
    total_rows: 'عدد السجلات',
  },
};

/**
 * Accepts undefined for a table without labels of its own, so that `labelOf` can go on to the
 * common ones. Only own keys count: names can come from a server that knows more columns, and one
 * such as `constructor` would otherwise find an inherited function instead of a text.
 */
const ownLabel = (labels: Labels | undefined, field: string): string | undefined =>
  labels && Object.hasOwn(labels, field) ? labels[field] : undefined;

/**
 * A table lists only what differs from the common labels. `user_profiles.last_name` has its own,
 * "اسم العائلة", while `patient_profiles` has labels but none for `last_name`, so the common
 * "الكنية" applies. The result stays undefined when neither has the column, and `isShownField`
 * depends on that: with the general text of `getFieldLabel` returned here, every column outside
 * `HIDDEN_DIFF_FIELDS` would be shown.
 */
const labelOf = (tableName: string, field: string): string | undefined =>
  ownLabel(Object.hasOwn(OWN_LABELS, tableName) ? OWN_LABELS[tableName] : undefined, field) ?? ownLabel(LABELS, field);

/** The label of columns that only a newer server knows. */
const OTHER_FIELD = 'تفاصيل أخرى';

/** The label of a column, as on the clinic's screens: "الكنية" for a patient's `last_name`. */
export const getFieldLabel = (tableName: string, field: string): string => labelOf(tableName, field) ?? OTHER_FIELD;

/** Whether a change of the column means something to people; lists of changes leave out the others. */
export const isShownField = (tableName: string, field: string): boolean =>
  !HIDDEN_DIFF_FIELDS.has(field) && labelOf(tableName, field) !== undefined;

/**
 * The table to which a foreign key refers; null for other columns. `related.names` and `related.memberNames` have the
 * name of the row by its id.
 */
export const referencedTable = (tableName: string, field: string): string | null => {
  // `describe` is called only with a name that `isTableName` accepts. Another table counts as one
  // without columns, so an entry about it gives null instead of an error.
  const columns = isTableName(tableName) ? describe(tableName).columns : {};
  // `||` turns both a column that isn't described and one without `to` into null, so callers have
  // a single case to handle. `assigned_chair_id` of `patient_appointments` gives `chairs`, and its
  // `notes` gives null.
  return (Object.hasOwn(columns, field) && columns[field]?.to) || null;
};

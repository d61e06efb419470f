/** The forms of a noun: `definite` before a record's name ("الخدمة تبييض"), the others for a count ("٣ خدمات"). */
export type ResourceNoun = {
  definite: string;
  /**
   * As the object of a verb, a masculine noun has its ending written out here: "مريضًا", not
   * "مريض". The field names from here on are the plural categories of `Intl.PluralRules`. Its
   * "zero" has no field, so a count of 0 has no form here.
   */
  one: string;
  /**
   * The dual stands without a number, as the form itself says two. It loses its last letter before
   * another noun: "رقمَي هاتف", not "رقمين هاتف".
   */
  two: string;
  /**
   * Chosen by the last two digits, from 3 to 10, so 5 and 105 both take it.
   */
  few: string;
  /**
   * For last two digits from 11 to 99, such as 15 or 115. `noun` fills it from `one`, so it can't
   * be given separately there.
   */
  many: string;
  /**
   * For the remaining whole numbers, such as 100, 101, 102 and 200, and for fractions.
   */
  other: string;
  /** Such a record always seems to exist: inserting its row counts as an edit. */
  isOnly?: boolean;
};

/** Nouns as objects of a verb. From 11 to 99 they have the form for one; from 100 on, that without its ending. */
const noun = (definite: string, one: string, two: string, few: string, other = one): ResourceNoun => ({
  definite,
  one,
  two,
  few,
  many: one,
  other,
});

/** For records of which a clinic or a member has exactly one. */
const only = (one: string, definite = one): ResourceNoun => ({ ...noun(definite, one, one, one), isOnly: true });

/**
 * Shared by the labels of patients and treatments and by the rows that attach them, so a change
 * here rewords all four tables. The fifth form has to be given because `one` has a written ending:
 * 5 takes "وسوم", 15 "وسمًا" and 100 "وسم".
 */
const LABEL = noun('الوسم', 'وسمًا', 'وسمين', 'وسوم', 'وسم');
/**
 * Nouns in "ة" show no such ending in writing, so the fifth form is left out and 100 takes "خدمة"
 * as well. A clinic's customization of a service shares these forms and therefore reads as the
 * service itself.
 */
const SERVICE = noun('الخدمة', 'خدمة', 'خدمتين', 'خدمات');
/**
 * Used for lab services. The categories of treatments and expenses have longer nouns of their own,
 * which say what they sort.
 */
const CATEGORY = noun('الفئة', 'فئة', 'فئتين', 'فئات');
const CALENDAR = noun('التقويم', 'تقويمًا', 'تقويمين', 'تقاويم', 'تقويم');
const EVENT = noun('الحدث', 'حدثًا', 'حدثين', 'أحداث', 'حدث');
/**
 * Shared by the five tables of amounts in other currencies. The second word changes along with the
 * first: one currency in "مبلغًا بعملة أخرى", several in "مبالغ بعملات أخرى". Because `many`
 * copies `one`, 15 amounts take the singular "عملة", while 100 take "مبلغ بعملات أخرى".
 */
const AMOUNT = noun(
  'المبلغ بعملة أخرى',
  'مبلغًا بعملة أخرى',
  'مبلغين بعملات أخرى',
  'مبالغ بعملات أخرى',
  'مبلغ بعملات أخرى',
);
/**
 * `definite` has no article here and equals `one`. Titles of these rows are facts in parentheses,
 * such as member, day and hours, rather than a name. The clinic's own periods are worded
 * separately, with "للعيادة" added.
 */
const PERIOD = noun('فترة دوام', 'فترة دوام', 'فترتَي دوام', 'فترات دوام');
/**
 * Through `only`, each form is this same text and `isOnly` is set, so a member's first saved
 * preferences are told as an edit and not as something added.
 */
const PREFERENCES = only('التفضيلات');

/** Nouns by table. Tables without one are called by their label. */
export const RESOURCE_NOUNS: Readonly<Record<string, ResourceNoun>> = {
  patient_profiles: noun('المريض', 'مريضًا', 'مريضين', 'مرضى', 'مريض'),
  patient_phone_numbers: noun('رقم الهاتف', 'رقم هاتف', 'رقمَي هاتف', 'أرقام هواتف'),
  patient_profile_labels: LABEL,
  patient_profile_label_associations: LABEL,
  patient_appointments: noun('الموعد', 'موعدًا', 'موعدين', 'مواعيد', 'موعد'),
  patient_documents: noun('المستند', 'مستندًا', 'مستندين', 'مستندات', 'مستند'),
  files: noun('الملف', 'ملفًّا', 'ملفّين', 'ملفّات', 'ملف'),
  form_templates: noun('النموذج', 'نموذجًا', 'نموذجين', 'نماذج', 'نموذج'),
  form_template_versions: {
    ...noun('أسئلة النموذج', 'أسئلة نموذج', 'أسئلة نموذجين', 'إصدارات نماذج', 'إصدار نموذج'),
    isOnly: true,
  },
  filled_forms: noun('النموذج', 'نموذجًا', 'نموذجين', 'نماذج', 'نموذج'),

  patient_appointment_reminder_sends: noun('التذكير', 'تذكيرًا', 'تذكيرين', 'تذكيرات', 'تذكير'),
  backup_records: noun('النسخة الاحتياطية', 'نسخة احتياطية', 'نسختين احتياطيتين', 'نسخ احتياطية'),

  treatments: noun('المعالجة', 'معالجة', 'معالجتين', 'معالجات'),
  treatment_labels: LABEL,
  treatment_label_associations: LABEL,
  treatment_tooth_associations: noun('السن', 'سنًّا', 'سنّين', 'أسنان', 'سن'),
  treatment_notes: noun('الملاحظة', 'ملاحظة', 'ملاحظتين', 'ملاحظات'),
  treatment_discounts: noun('الخصم', 'خصمًا', 'خصمين', 'خصومات', 'خصم'),
  treatment_types: SERVICE,
  treatment_types_translations: noun('اسم الخدمة', 'اسم خدمة', 'اسمَي خدمتين', 'أسماء خدمات'),
  treatment_type_organization_customizations: SERVICE,
  treatment_type_categories: noun('فئة الخدمات', 'فئة خدمات', 'فئتَي خدمات', 'فئات خدمات'),
  treatment_type_steps: noun('الخطوة', 'خطوة', 'خطوتين', 'خطوات'),

  transactions: noun('المعاملة المالية', 'معاملة مالية', 'معاملتين ماليتين', 'معاملات مالية'),
  payment_groups: noun('الدفعة', 'دفعة', 'دفعتين', 'دفعات'),
  expense_categories: noun('فئة النفقات', 'فئة نفقات', 'فئتَي نفقات', 'فئات نفقات'),
  wallets: noun('المحفظة', 'محفظة', 'محفظتين', 'محافظ'),
  default_wallet_names: noun('اسم المحفظة', 'اسم محفظة', 'اسمَي محفظتين', 'أسماء محافظ'),
  wallet_bank_details: only('بيانات الحساب المصرفي', 'بيانات الحساب المصرفي للمحفظة'),
  currency_rates: noun('سعر الصرف', 'سعر صرف', 'سعرَي صرف', 'أسعار صرف'),
  treatment_other_currency_amounts: AMOUNT,
  transaction_other_currency_amounts: AMOUNT,
  treatment_type_other_currency_amounts: AMOUNT,
  lab_service_other_currency_amounts: AMOUNT,
  lab_work_item_other_currency_amounts: AMOUNT,

  labs: noun('المخبر', 'مخبرًا', 'مخبرين', 'مخابر', 'مخبر'),
  lab_services: noun('الخدمة المخبرية', 'خدمة مخبرية', 'خدمتين مخبريتين', 'خدمات مخبرية'),
  lab_service_categories: CATEGORY,
  lab_work_items: noun('العمل المخبري', 'عملًا مخبريًّا', 'عملين مخبريّين', 'أعمال مخبرية', 'عمل مخبري'),

  chairs: noun('الكرسي', 'كرسيًّا', 'كرسيّين', 'كراسٍ', 'كرسي'),
  organizations: only('بيانات العيادة'),
  organization_preferences: only('تفضيلات العيادة'),
  org_phone_numbers: noun('رقم العيادة', 'رقمًا للعيادة', 'رقمين للعيادة', 'أرقام للعيادة', 'رقم للعيادة'),
  organization_work_schedules: noun(
    'فترة دوام للعيادة',
    'فترة دوام للعيادة',
    'فترتَي دوام للعيادة',
    'فترات دوام للعيادة',
  ),

  user_organization_associations: noun(
    'عضو الفريق',
    'عضوًا في الفريق',
    'عضوين في الفريق',
    'أعضاء في الفريق',
    'عضو في الفريق',
  ),
  user_organization_invites: noun('دعوة', 'دعوة', 'دعوتين', 'دعوات'),
  permission_overrides: noun('الصلاحية', 'صلاحية', 'صلاحيتين', 'صلاحيات'),
  member_work_schedules: PERIOD,
  member_blocked_times: noun('فترة بلا مواعيد', 'فترة بلا مواعيد', 'فترتين بلا مواعيد', 'فترات بلا مواعيد'),
  member_scheduling_preferences: only('الوقت المفضّل للمواعيد', 'الوقت المفضّل لمواعيد'),
  member_availability_sharing: only('مشاركة الدوام مع العيادات الأخرى'),
  user_profiles: only('الملف الشخصي'),
  user_preferences: PREFERENCES,

  todos: noun('المهمة', 'مهمة', 'مهمتين', 'مهام'),
  todo_reminders: noun('التذكير بالمهمة', 'تذكيرًا بمهمة', 'تذكيرين بمهام', 'تذكيرات بمهام', 'تذكير بمهام'),

  user_external_calendars: CALENDAR,
  external_calendar_events: EVENT,
};

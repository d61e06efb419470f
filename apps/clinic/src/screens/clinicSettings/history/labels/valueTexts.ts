/*
 * Finds the Arabic text for a value from a fixed set, such as a status, a kind or a role.
 * `valueText` looks under `table.column` first and then under the column's enumeration, so an
 * entry for a column wins over one for its enumeration. Both maps hold functions from value to
 * text, most of them made from a record by `fromTexts`, and they are built once when the module
 * loads. A value without a text gives undefined at each stage, and `formatFieldValue` then shows
 * the value itself.
 */
import type { Enum, EnumName } from '@quorvelane/domain/enums';
import { ACTION_LABEL_AR, RESOURCE_LABEL_AR } from '@quorvelane/domain/permissions/permissionTexts';
import { mapRole } from '@quorvelane/domain/permissions/roleTexts';
import { countryName } from '@quorvelane/domain/places/countryName';
import { LOCALE_PREFERENCE_TEXTS } from '#/components/preferences/localePreferenceTexts';
import { APPOINTMENT_STATUS_LABELS } from '#/records/appointments/appointmentStatus';
import { DAY_PERIOD_LABEL } from '#/records/appointments/scheduling/dayPeriods';
import { LAB_WORK_STATUS_ITEMS } from '#/records/labs/labWorkStatus';
import { nameGender } from '#/records/patients/nameGender';
import { DAY_LABELS } from '#/records/schedules/week/scheduleWeek';
import { HONORIFICS } from '#/records/team/honorifics';
import { TOOTH_NUMBERING_ARABIC_NAME } from '#/records/teeth/numberingChoice/toothNumberingTexts';
import { DISCOUNT_TYPE_TEXTS } from '#/records/treatments/discount/discountValues';
import { WALLET_KIND_TEXTS } from '#/screens/clinicSettings/wallets/walletKindTexts';

type Texts = Readonly<Record<string, string>>;
/**
 * Undefined means that no text is known and isn't an error: on it, `valueText` goes on from the
 * column to the enumeration.
 */
type TextOf = (value: string) => string | undefined;
/**
 * Demands a text for each value of the enumeration, so a new value is a type error until it has
 * one. Records written directly into `fromTexts` are plain `Texts` without that check; for
 * enumerations, the test in `fieldLabels.test.ts` finds the gaps.
 */
type TextsOf<Name extends EnumName> = Readonly<Record<Enum<Name>, string>>;

/**
 * A transfer has a text for each direction, as the wallet it leaves and the wallet it enters have
 * different kinds.
 */
const TRANSACTION_KINDS: TextsOf<'transaction_kind'> = {
  paid_by_patient_to_organization: 'دفعة من المريض للعيادة',
  paid_by_organization_to_organization_member: 'دفعة من العيادة للموظف',
  paid_by_organization_as_expense: 'نفقة أنفقتها العيادة',
  paid_by_patient_as_credit: 'إيداع رصيد',
  patient_credit_applied_to_treatment: 'خصم من الرصيد',
  added_to_organization_capital: 'إيداع في محفظة',
  deducted_from_organization_capital: 'سحب من محفظة',
  transferred_out_of_wallet: 'تحويل من محفظة',
  transferred_into_wallet: 'تحويل إلى محفظة',
};

/**
 * The first two texts are the same as in `TRANSACTION_KINDS`, but the keys belong to another
 * enumeration, so the records can't be merged. A wallet transfer is a single kind here and names
 * both wallets.
 */
const PAYMENT_GROUP_KINDS: TextsOf<'payment_group_kind'> = {
  patient_payment: 'دفعة من المريض للعيادة',
  member_payout: 'دفعة من العيادة للموظف',
  lab_payment: 'دفعة من العيادة للمخبر',
  credit_settlement: 'تسديد معالجات من رصيد المريض',
  credit_conversion: 'تحويل إلى رصيد المريض',
  wallet_transfer: 'تحويل بين محفظتين',
};

const SIMULATIONS: TextsOf<'organization_simulation'> = {
  none: 'عيادة حقيقية',
  copy: 'عيادة مستنسخة',
  demo: 'عيادة عرض',
  seed: 'بيانات تطوير',
  app_review: 'عيادة مراجعة المتجر',
};

/**
 * These three labels come from the team's honorifics, so a change there reaches the history too.
 */
const { mr, mrs, miss } = HONORIFICS;
/** "د." serves for women and men: the title `dr` doesn't say which. */
const TITLES: TextsOf<'user_title'> = { mr: mr.label, mrs: mrs.label, miss: miss.label, dr: 'د.' };

/**
 * The last two are feminine, as the Arabic word for an invitation is.
 */
const INVITE_STATUSES: TextsOf<'user_organization_invite_status'> = {
  pending: 'بانتظار الردّ',
  accepted: 'مقبولة',
  rejected: 'مرفوضة',
};

/**
 * Serves whichever column has this enumeration, so the texts don't say what is in progress.
 */
const PROGRESS: TextsOf<'progress_status'> = {
  queued: 'في الانتظار',
  processing: 'قيد التنفيذ',
  succeeded: 'اكتمل',
  failed: 'تعذّر',
};

const RESTRICTIONS: TextsOf<'treatments_restrictions'> = {
  anterior: 'الأسنان الأمامية',
  posterior: 'الأسنان الخلفية',
  primary_dentition: 'الأسنان المؤقّتة',
  secondary_dentition: 'الأسنان الدائمة',
  multi_tooth: 'عدّة أسنان',
  single_tooth: 'سن واحدة',
  continuous_arch_segment: 'أسنان متجاورة',
  entire_arch: 'فك كامل',
};

/**
 * Only own keys count: a value such as `constructor` gives undefined and not a member that the
 * record inherits.
 */
const fromTexts =
  (texts: Texts): TextOf =>
  (value) =>
    Object.hasOwn(texts, value) ? texts[value] : undefined;

/** "العربية (سوريا)" for "ar_SY". */
const localeText: TextOf = (value) => {
  // `ar_SY` gives `ar` and `SY`; a bare `ar` leaves `country` undefined.
  const [language, country] = value.split('_');
  // A language other than these two has no name, so the whole result is undefined, whatever the
  // country, and the history shows the code.
  const name = language === 'ar' ? 'العربية' : language === 'en' ? 'الإنجليزية' : undefined;
  // Without a country the language stands alone, as "العربية" for `ar`.
  return name && country ? `${name} (${countryName(country)})` : name;
};

/** Texts for the values of an enumeration, in whichever column. */
const BY_ENUM: Readonly<Partial<Record<EnumName, TextOf>>> = {
  backup_destination_type: fromTexts({ google_drive: 'Google Drive', supabase_storage: 'خوادم التطبيق' }),
  backup_trigger_type: fromTexts({ automatic: 'تلقائية', manual: 'يدوية' }),
  country_code: countryName,
  currency_rate_source: fromTexts({ sp_today: 'الليرة اليوم', exchangerate_api: 'أسعار الصرف العالمية' }),
  day_of_week: fromTexts(DAY_LABELS),
  day_period: fromTexts(DAY_PERIOD_LABEL),
  DiscountType: fromTexts(DISCOUNT_TYPE_TEXTS),
  external_calendar_event_status: fromTexts({ confirmed: 'مؤكّد', tentative: 'غير مؤكّد', cancelled: 'ملغى' }),
  external_calendar_source: fromTexts({ google: 'Google' }),
  external_calendar_user_busy_status: fromTexts({ busy: 'مشغول', available: 'متاح' }),
  external_calendar_visibility: fromTexts({ private: 'خاصّ', team: 'مشترك مع الفريق' }),
  hour_cycle_preference: fromTexts(LOCALE_PREFERENCE_TEXTS.hour_cycle),
  lab_work_item_status: fromTexts({
    ...Object.fromEntries(LAB_WORK_STATUS_ITEMS.map(({ key, textValue }) => [key, textValue])),
    cancelled: 'ملغى',
  }),
  Locale: localeText,
  organization_simulation: fromTexts(SIMULATIONS),
  payment_group_kind: fromTexts(PAYMENT_GROUP_KINDS),
  progress_status: fromTexts(PROGRESS),
  tooth_numbering_system: fromTexts(TOOTH_NUMBERING_ARABIC_NAME),
  transaction_kind: fromTexts(TRANSACTION_KINDS),
  treatments_restrictions: fromTexts(RESTRICTIONS),
  user_gender: nameGender,
  user_organization_invite_status: fromTexts(INVITE_STATUSES),
  user_organization_roles: mapRole,
  user_title: fromTexts(TITLES),
  wallet_kind: fromTexts(WALLET_KIND_TEXTS),
};

/**
 * One function for three columns, so that an appointment's status reads the same in its own row
 * and in the events that record its changes.
 */
const appointmentStatus = fromTexts(APPOINTMENT_STATUS_LABELS);

/** Texts for columns with a fixed set of values whose description in `tables.ts` names no enumeration. */
const BY_COLUMN: Readonly<Record<string, TextOf>> = {
  'organizations.location_source': fromTexts({ gps: 'موقع الجهاز', map: 'الخريطة' }),
  'organization_preferences.numbering_system': fromTexts(LOCALE_PREFERENCE_TEXTS.numbering_system),
  'organization_preferences.currency_display_preference': fromTexts(
    LOCALE_PREFERENCE_TEXTS.currency_display_preference,
  ),
  'patient_appointments.status': appointmentStatus,
  'patient_appointment_status_events.from_status': appointmentStatus,
  'patient_appointment_status_events.to_status': appointmentStatus,
  'user_organization_invites.invited_gender': fromTexts({ male: nameGender('m'), female: nameGender('f') }),
  'permission_overrides.on': fromTexts(RESOURCE_LABEL_AR),
  'permission_overrides.action': fromTexts(ACTION_LABEL_AR),
  'permission_overrides.effect': fromTexts({ allow: 'مسموحة', deny: 'ممنوعة' }),
  'form_templates.type': fromTexts({ patient: 'استجواب المرضى', treatment: 'تشخيص المعالجات' }),
  'filled_forms.status': fromTexts({ in_progress: 'قيد التعبئة', completed: 'مكتمل' }),
};

/** The text for a value from a column's fixed set; undefined for free text and for unknown values. */
export const valueText = (column: string, values: EnumName | undefined, value: string): string | undefined =>
  (Object.hasOwn(BY_COLUMN, column) ? BY_COLUMN[column]?.(value) : undefined) ?? (values && BY_ENUM[values]?.(value));

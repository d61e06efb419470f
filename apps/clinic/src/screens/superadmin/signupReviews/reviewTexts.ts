/*
 * Turns the codes of a signup review into Arabic labels and badge classes, and picks the name
 * under which an account is shown. Tables over a closed set of codes are typed by that set, while
 * signals are open-ended and fall back to their key. Nothing here keeps state.
 */
import type { GateDecision } from '@quorvelane/superadmin-db/signUpGate';
import type { ReviewStatus, RiskBand, ScoringTrigger } from '@quorvelane/superadmin-db/signUpReviews';

/**
 * The `Record` type demands a label for every status, so a status added to the type fails the type
 * check until it is named here. The same holds for the bands, gate decisions and triggers below.
 */
export const REVIEW_STATUS_LABELS: Record<ReviewStatus, string> = {
  pending: 'بانتظار القرار',
  banned: 'محظور',
  cleared: 'ليس سبام',
};

export const RISK_BAND_LABELS: Record<RiskBand, string> = {
  high: 'خطر مرتفع',
  elevated: 'يحتاج مراجعة',
  low: 'منخفض',
};

/**
 * Classes are written out in full because Tailwind finds class names by scanning the source; one
 * pieced together from a band's name would get no styles.
 */
export const RISK_BAND_CLASSES: Record<RiskBand, string> = {
  high: 'bg-error-100 border-error-300',
  elevated: 'bg-warning-100 border-warning-300',
  low: 'bg-background-100 border-outline-200',
};

/**
 * `would_block` is worded as a refusal that didn't take place, so it must not be merged with
 * `blocked`.
 */
export const GATE_DECISION_LABELS: Record<GateDecision, string> = {
  allowed: 'سُمح بالتسجيل',
  blocked: 'رُفض التسجيل',
  would_block: 'كان سيُرفض (وضع المراقبة)',
};

/**
 * The times are fixed text, not computed from a review's dates, so they have to be edited by hand
 * if the schedule changes.
 */
export const TRIGGER_LABELS: Record<ScoringTrigger, string> = {
  t1: 'بعد ٣٠ دقيقة من التسجيل',
  t1b: 'عند إنشاء العيادة',
  t2: 'بعد ٦ ساعات',
  t3: 'بعد ٤٨ ساعة',
  sweep: 'المسح الدوري',
  manual: 'إعادة تقييم يدوية',
};

/**
 * Keyed by plain strings, so the compiler reports neither a missing nor a misspelt signal. Labels
 * cover signals that speak against an account as well as those in its favour, such as
 * `phone_verified`.
 */
const SIGNAL_LABELS: Readonly<Record<string, string>> = {
  disposable_email_domain: 'بريد مؤقّت',
  email_domain_no_mx: 'نطاق بلا سجلّ بريد',
  email_domain_new: 'نطاق حديث التسجيل',
  email_local_part_typed: 'بريد مكتوب عشوائيًا',
  normalized_email_collision: 'صندوق بريد واحد لعدّة حسابات',
  phone_not_mobile: 'رقم غير خلوي',
  country_disagreement: 'تضارب في الدولة',
  ip_velocity: 'تسجيلات متكرّرة من العنوان نفسه',
  ip_shared_with_banned: 'عنوان مرتبط بحساب محظور',
  ip_datacenter_asn: 'عنوان مركز بيانات',
  ip_country_unsupported: 'دولة خارج نطاق الخدمة',
  signup_burst: 'دفعة تسجيلات متزامنة',
  shared_user_agent: 'بصمة متصفّح مشتركة',
  fast_onboarding: 'إعداد أسرع من الممكن',
  org_name_structural: 'اسم عيادة غير صالح',
  org_name_gibberish: 'اسم عيادة لا يشبه اسمًا',
  org_name_script_incoherent: 'أحرف اسم العيادة لا تناسب الدولة',
  patient_names_gibberish: 'أسماء مرضى غير حقيقية',
  patients_degenerate: 'قائمة مرضى غير واقعية',
  impossible_dates: 'تواريخ مستحيلة',
  patient_creation_burst: 'إنشاء مرضى بوتيرة آلية',
  amount_above_platform_p999: 'مبلغ يفوق كل مبالغ المنصّة',
  amount_above_org_median: 'مبلغ يفوق وسيط العيادة',
  amount_digit_pattern: 'نمط أرقام غير واقعي',
  spam_text_in_content: 'روابط دعائية في المحتوى',
  invite_fanout: 'دعوات كثيرة من حساب جديد',
  storage_abuse: 'استهلاك تخزين غير طبيعي',
  zero_content: 'لا يوجد أي محتوى',
  email_domain_established: 'نطاق بريد قديم وموثوق',
  phone_verified: 'هاتف مُوثَّق',
  sessions_multiple_days: 'دخول في أيام متعدّدة',
  invite_accepted: 'انضمّ عضو آخر',
  profile_complete: 'بيانات مكتملة',
  appointments_spread: 'مواعيد موزّعة على أيام',
};

/** A signal's label. One that a newer server has added is shown by its key. */
export const signalLabel = (key: string): string =>
  Object.hasOwn(SIGNAL_LABELS, key) ? (SIGNAL_LABELS[key] ?? key) : key;

type Account = { organizationName: string | null; email: string | null };

/** An account's name in the queue: that of its clinic, or else its e-mail address. */
export const accountName = ({ organizationName, email }: Account, otherwise: string): string =>
  organizationName?.trim() || email || otherwise;

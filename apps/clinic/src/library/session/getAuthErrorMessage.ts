/*
 * Turns failures of any shape into Arabic text for the user and answers questions about them, such
 * as whether another try makes sense. read() first reduces a value to a code, a message and a list
 * of reasons, so null, strings and foreign objects need no care further on. getAuthErrorMessage
 * then goes from the special to the general: the server's own sentence, a ban, a weak password,
 * too many tries, the table of codes, and at last a generic sentence. The predicates rest on the
 * same reduced fields, so they can be asked about any value too.
 */
import { DEFAULT_PASSWORD_MIN_LENGTH } from '@quorvelane/domain/textLimits';
import { namedSeconds, tooManyTriesMessage } from '../tooManyTries';

/**
 * Not among the answers of getAuthErrorMessage: explainAuthError chooses it for retryable fetch
 * errors before it asks there.
 */
export const NO_CONNECTION = 'لا يمكن الوصول إلى الخادم. يرجى التحقّق من الاتصال بالإنترنت ثم المحاولة مرة أخرى.';
const GENERIC = 'حدث خطأ ما';
const BANNED = 'تم حظر هذا الحساب. للاستفسار تواصل مع الدعم الفنّي';
/**
 * Serves the code insufficient_aal and also failures with an unlisted code whose message mentions
 * aal2.
 */
const SECOND_FACTOR_NEEDED = 'يتطلب هذا الإجراء التحقق بخطوتين أولاً';
/** The server words this refusal itself, for the user. */
const ADDRESS_REFUSED = 'لا يمكن استخدام هذا العنوان لإنشاء حساب';

/**
 * Shared by several codes, so the user is not told whether the code was wrong or too old.
 */
const WRONG_CODE = 'الرمز غير صحيح أو انتهت صلاحيته.';
const SIGN_IN_AGAIN = 'انتهت صلاحية الجلسة. يرجى تسجيل الدخول مجددًا.';
/** Stands where people enter the code: whoever has an account gets it all the same. */
export const CODES_RUN_SHORT =
  'طُلبت رموز كثيرة خلال وقت قصير، فلا يصل الرمز الآن إلا إلى من لديه حساب أو دعوة إلى بريده أو رقمه. إن لم يصلك، يرجى المحاولة من شبكة أخرى، أو طلب دعوة كهذه من عيادتك.';
const NOT_AVAILABLE = 'طريقة الدخول هذه غير متاحة حاليًا.';

const messages: Readonly<Record<string, string>> = {
  invalid_credentials: 'بيانات الدخول غير صحيحة.',
  user_not_found: 'لا يوجد حساب بهذه البيانات.',
  email_exists: 'هذا البريد الإلكتروني مستخدم في حساب آخر.',
  phone_exists: 'رقم الهاتف هذا مستخدم في حساب آخر.',
  user_already_exists: 'يوجد حساب مسجّل بهذه البيانات.',
  identity_already_exists: 'هذا الحساب مرتبط بمستخدم آخر.',
  identity_not_found: 'طريقة الدخول هذه لم تعد مرتبطة بحسابك.',
  identity_unlinked:
    'أُلغي ربط حساب Google أو Apple هذا بحسابك. يرجى الدخول بالبريد الإلكتروني أو برقم الهاتف، ثم ربطه من جديد في الإعدادات ضمن «الأمان».',
  single_identity_not_deletable: 'لا يمكن إزالة طريقة الدخول الوحيدة إلى حسابك.',
  email_not_confirmed: 'لم يتم تأكيد البريد الإلكتروني بعد.',
  phone_not_confirmed: 'لم يتم تأكيد رقم الهاتف بعد.',
  email_address_invalid: 'البريد الإلكتروني غير صالح.',
  email_address_not_authorized: 'لا يمكن الإرسال إلى هذا البريد الإلكتروني.',
  phone_country_code_missing: 'يرجى إدخال رقم الهاتف مع رمز الدولة، مثل \u200e+963.',
  validation_failed: 'البيانات المدخلة غير صالحة.',
  same_password: 'كلمة المرور الجديدة مطابقة للحالية. يرجى اختيار كلمة مرور مختلفة.',
  current_password_invalid: 'كلمة المرور الحالية غير صحيحة.',
  current_password_required: 'يرجى إدخال كلمة المرور الحالية.',
  otp_expired: WRONG_CODE,
  mfa_verification_failed: WRONG_CODE,
  mfa_verification_rejected: WRONG_CODE,
  totp_code_used:
    'استُخدم هذا الرمز قبل قليل، وكل رمز يصلح مرة واحدة. يرجى إدخال الرمز التالي عندما يظهر في تطبيق المصادقة.',
  reauthentication_not_valid: WRONG_CODE,
  webauthn_verification_failed: 'تعذّر التحقق بمفتاح المرور. يرجى المحاولة مرة أخرى.',
  mfa_challenge_expired: 'انتهت مهلة التحقق. يرجى المحاولة مرة أخرى.',
  mfa_factor_not_found: 'وسيلة التحقق هذه غير موجودة.',
  mfa_factor_name_conflict: 'توجد وسيلة تحقق بالاسم نفسه.',
  operator_factor_required: 'لا يمكن إزالة آخر وسيلة تحقق من حساب يدير المنصّة. يجب إضافة وسيلة أخرى قبل إزالة هذه.',
  too_many_enrolled_mfa_factors: 'بلغت الحد الأقصى من وسائل التحقق.',
  mfa_verified_factor_exists: 'توجد وسيلة تحقق مفعّلة من هذا النوع.',
  insufficient_aal: SECOND_FACTOR_NEEDED,
  reauthentication_needed: 'يرجى تأكيد هويتك أولًا.',
  email_send_failed: 'تعذّر إرسال البريد الإلكتروني الآن. يرجى المحاولة مرة أخرى بعد قليل.',
  sms_send_failed: 'تعذّر إرسال الرسالة النصية. يرجى المحاولة مرة أخرى.',
  codes_run_short: CODES_RUN_SHORT,
  captcha_failed: 'تعذّر التحقق من أنك لست برنامجًا آليًا. يرجى المحاولة مرة أخرى.',
  request_timeout: 'استغرق الخادم وقتًا طويلًا. يرجى المحاولة مرة أخرى.',
  session_expired: SIGN_IN_AGAIN,
  session_not_found: SIGN_IN_AGAIN,
  session_revoked: SIGN_IN_AGAIN,
  refresh_token_not_found: SIGN_IN_AGAIN,
  refresh_token_already_used: SIGN_IN_AGAIN,
  signup_disabled:
    'لا يُفتح حساب هنا إلا بدعوة. إن سبقك أحد إلى رمز دعوتك، يرجى أن تطلب من عيادتك دعوة إلى بريدك الإلكتروني أو رقم هاتفك، فهي لك وحدك.',
  otp_disabled: NOT_AVAILABLE,
  provider_disabled: NOT_AVAILABLE,
  email_provider_disabled: NOT_AVAILABLE,
  phone_provider_disabled: NOT_AVAILABLE,
};

/**
 * Kept out of the table because their sentence depends on the waiting time named in the message.
 */
const TOO_MANY_TRIES = ['over_request_rate_limit', 'over_email_send_rate_limit', 'over_sms_send_rate_limit'];

type AuthFailure = { code?: unknown; message?: unknown; reasons?: unknown };

/**
 * Checks each field by itself: one of the wrong type becomes undefined, an empty text or an empty
 * list, and the others are kept.
 */
const read = (error: unknown) => {
  // typeof null is "object" too, hence the inner fallback to an empty object.
  const { code, message, reasons } = (typeof error === 'object' ? (error ?? {}) : {}) as AuthFailure;
  return {
    code: typeof code === 'string' ? code : undefined,
    message: typeof message === 'string' ? message : '',
    reasons: Array.isArray(reasons) ? reasons : [],
  };
};

/**
 * Arabic uses one form of the noun after 3 to 10 and another beyond: 8 takes أحرف, 12 takes حرفًا.
 * The number chooses the form, while written only changes how the digits look.
 */
const lengthSentence = (length: number, written = String(length)) =>
  `يجب أن تتكون كلمة المرور من ${written} ${length >= 3 && length <= 10 ? 'أحرف' : 'حرفًا'} على الأقل.`;

/**
 * The caller's formatter decides the digits; the noun still follows the plain number.
 */
export const passwordTooShortMessage = ({ format }: Pick<Intl.NumberFormat, 'format'>) =>
  lengthSentence(DEFAULT_PASSWORD_MIN_LENGTH, format(DEFAULT_PASSWORD_MIN_LENGTH));

const weakPasswordMessage = ({ message, reasons }: ReturnType<typeof read>) => {
  // 0 means that the message names no length. "at least 12 characters" gives 12.
  const length = Number(/at least (\d+) characters/i.exec(message)?.[1] ?? 0);
  // The order of the sentences is fixed here, whatever the order of the reasons. A length reason
  // without a number in the message falls back to the default minimum.
  const sentences = [
    reasons.includes('length') && lengthSentence(length || DEFAULT_PASSWORD_MIN_LENGTH),
    reasons.includes('characters') && 'يجب أن تحتوي كلمة المرور على مزيج من الأحرف والأرقام والرموز.',
    reasons.includes('pwned') && 'كلمة المرور هذه شائعة وسهلة التخمين. يرجى اختيار كلمة مرور أخرى.',
  ].filter(Boolean);
  // Without a known reason the message may still name a length: "at least 2 characters" gives the
  // length sentence, "weak" the general one.
  if (sentences.length > 0) return sentences.join(' ');
  return length > 0 ? lengthSentence(length) : 'كلمة المرور ضعيفة. يرجى اختيار كلمة مرور أقوى.';
};

/**
 * The message is searched as well, in any case of letters, so a ban is recognised without its
 * code.
 */
export const isUserBannedError = (error: unknown) => {
  const { code, message } = read(error);
  return code === 'user_banned' || /user is banned/i.test(message);
};

/** Whether the server refused to open an account for this address. Its own sentence says what else can be done. */
const isAddressRefusedError = (error: unknown) => read(error).message.includes(ADDRESS_REFUSED);

/**
 * Bans and refused addresses are not listed, as isFinalRefusal recognises them through their own
 * checks, which also read the message.
 */
const FINAL_REFUSALS = ['identity_unlinked', 'provider_disabled', 'signup_disabled'];

/** Whether another try would be refused just the same. */
export const isFinalRefusal = (error: unknown) =>
  isAddressRefusedError(error) || isUserBannedError(error) || FINAL_REFUSALS.includes(read(error).code ?? '');

/** Whether a code may have been sent although the server says that many are not. */
export const mayHaveSentCode = (error: unknown) => read(error).code === 'codes_run_short';

/** One Arabic sentence for any failure of the sign-in service. */
export const getAuthErrorMessage = (error: unknown): string => {
  if (!error) return GENERIC;
  // The address check below comes before all tests of the code, so its sentence is returned whole,
  // with the advice that follows the known beginning, even under a code such as "x".
  const failure = read(error);
  if (isAddressRefusedError(error)) return failure.message;
  // Errors of the service have a code, if only an empty one; the others are not about the account.
  if (error instanceof Error && !('code' in error)) return GENERIC;
  // Stands before the checks of the code, so a message about a ban wins over whatever code came
  // with it.
  if (isUserBannedError(error)) return BANNED;
  if (failure.code === 'weak_password') return weakPasswordMessage(failure);
  // "Try again in 150 seconds" becomes advice to wait 3 minutes; a message without a time gets the
  // general advice to wait a little.
  if (TOO_MANY_TRIES.includes(failure.code ?? '')) return tooManyTriesMessage(namedSeconds(failure.message));
  // Only own keys count: a plain lookup of "constructor" would find the inherited function and
  // return that instead of a text. An empty or absent code skips the table.
  const known = failure.code && Object.hasOwn(messages, failure.code) ? messages[failure.code] : undefined;
  return known ?? (failure.message.includes('aal2') ? SECOND_FACTOR_NEEDED : GENERIC);
};

/**
 * weak_password has no entry in messages, but belongs here, since its sentences are about the
 * password as well.
 */
const passwordCodes = ['weak_password', 'same_password', 'current_password_invalid', 'current_password_required'];

/** Whether the failure belongs under the password field. */
export const isPasswordFieldError = (error: unknown) => {
  // validation_failed can concern any field, so it counts only if the message mentions a password:
  // "Password is required" does, "Unable to validate email address" does not.
  const { code, message } = read(error);
  return passwordCodes.includes(code ?? '') || (code === 'validation_failed' && /password/i.test(message));
};

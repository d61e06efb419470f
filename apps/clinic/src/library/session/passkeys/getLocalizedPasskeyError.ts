/**
 * Turns whatever a passkey call threw into a sentence for the user. The failure's exact name is
 * tried first, then the prefix `DomError`, then the message of a real Error is searched for the
 * table's keys. Null, thrown text and objects without a known name end in the general text, so the
 * caller gets a string for them too.
 */
const CANCELLED = 'تم إلغاء العملية';
const UNSUPPORTED = 'مفاتيح المرور غير مدعومة على هذا الجهاز';
const NOT_SET_UP = 'لم يتم إعداد مفاتيح المرور على هذا الجهاز. تأكد من تفعيل قفل الشاشة ومدير كلمات المرور.';
const BAD_INPUT = 'بيانات الإدخال غير صالحة';
const UNEXPECTED = 'حدث خطأ غير متوقع. يرجى المحاولة مرة أخرى.';

/** Texts by the names of errors. An error's message is searched for the names in this order. */
const TEXTS: Readonly<Record<string, string>> = {
  UserCancelled: CANCELLED,
  UserCancelledException: CANCELLED,
  NotAllowedError: 'تم إلغاء العملية أو انتهت المهلة الزمنية. يرجى المحاولة مرة أخرى.',
  AbortError: CANCELLED,
  Interrupted: 'تم مقاطعة العملية. يرجى المحاولة مرة أخرى.',
  NotSupported: UNSUPPORTED,
  NotSupportedError: 'مفاتيح المرور غير مدعومة على هذا الجهاز أو المتصفح',
  NotSupportedException: UNSUPPORTED,
  NotConfigured: NOT_SET_UP,
  NotConfiguredException: NOT_SET_UP,
  BiometricException: 'المصادقة البيومترية غير متاحة. تأكد من إعداد بصمة الإصبع أو التعرف على الوجه.',
  PendingPasskeyRequestException: 'هناك عملية مفتاح مرور قيد التنفيذ بالفعل. يرجى الانتظار.',
  SecurityError: 'النطاق غير صالح لاستخدام مفاتيح المرور. تأكد من أنك تستخدم العنوان الصحيح.',
  NoCredentials: 'لا توجد مفاتيح مرور مسجّلة لهذا الحساب',
  InvalidStateError: 'مفتاح المرور هذا مسجّل بالفعل',
  PasskeyRequestFailedException: 'فشل طلب مفتاح المرور. يرجى المحاولة مرة أخرى.',
  ConstraintError: 'لا يمكن تلبية متطلبات مفتاح المرور على هذا الجهاز.',
  TypeError: 'بيانات طلب مفتاح المرور غير صالحة. يرجى المحاولة مرة أخرى.',
  InvalidChallengeException: 'بيانات التحقق غير صالحة. يرجى المحاولة مرة أخرى.',
  InvalidUserIdException: 'بيانات المستخدم غير صالحة. يرجى المحاولة مرة أخرى.',
  InvalidPRFInputException: BAD_INPUT,
  InvalidLargeBlobWriteInputException: BAD_INPUT,
  UnknownError: UNEXPECTED,
  UnknownException: UNEXPECTED,
};

/** Explains a failure of the device's passkey service to the user. */
export const getLocalizedPasskeyError = (failure: unknown): string => {
  const name = (failure as { name?: unknown } | null)?.name;
  if (typeof name === 'string') {
    // `Object.hasOwn` keeps a name such as `toString` from finding a member that the table
    // inherits.
    if (Object.hasOwn(TEXTS, name)) return TEXTS[name] ?? UNEXPECTED;
    if (name.startsWith('DomError')) return 'حدث خطأ أثناء عملية مفتاح المرور. يرجى المحاولة مرة أخرى.';
  }
  // A plain object is judged by its name alone; its message, if it has one, is not searched.
  if (!(failure instanceof Error)) return UNEXPECTED;
  // The first key contained in the message wins, so a short key hides a longer one that starts
  // with it: "NotSupportedError: no" already matches `NotSupported` and gets the text of
  // `UNSUPPORTED`. Reordering the table changes such answers.
  return Object.entries(TEXTS).find(([key]) => failure.message.includes(key))?.[1] ?? UNEXPECTED;
};

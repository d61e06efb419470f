/*
 * Holds the texts of the app review screens, and the few functions that build a text from data.
 * Label tables turn codes from the server into Arabic and are read through labelOf or directly
 * with a fallback. rolesText sums up an account's memberships for the operator, while reviewNotes
 * writes the English notes for a store. Nothing here formats numbers by itself: callers pass a
 * formatter or finished text.
 */
import type { AppReviewMembership, AppReviewSetStatus, AppReviewSlot } from '@quorvelane/superadmin-db/appReview';
import { type Labels, labelOf } from '../labelOf';
import { formatRoles } from '../users/memberRoles';

/**
 * The satisfies clause makes the compiler demand a label for every status, while the Labels type
 * still allows a lookup by any string. The other tables have no such check, so a new code there
 * needs a label added by hand.
 */
export const STATUS_LABELS: Labels = {
  queued: 'بانتظار البدء',
  running: 'قيد الإنشاء',
  succeeded: 'جاهزة',
  failed: 'لم تكتمل',
  cleaning_up: 'قيد الحذف',
  cleaned: 'محذوفة',
} satisfies Record<AppReviewSetStatus, string>;

export const STAGE_LABELS: Labels = {
  clinics: 'إنشاء العيادات ومرضاها',
  removing: 'حذف العيادات والحسابات',
};

export const STORE_LABELS: Labels = { ios: 'App Store', android: 'Google Play' };
export const MARKET_LABELS: Labels = { ae: 'الإمارات', sa: 'السعودية', eg: 'مصر' };
export const PERSONA_LABELS: Labels = { owner: 'المالك', doctor: 'الطبيب', assistant: 'المساعد' };
/**
 * Keyed by the clinic's key within a slot. SlotSection shows the purpose from the data for a key
 * that isn't listed here.
 */
export const CLINIC_PURPOSE_LABELS: Labels = { A: 'عيادة كبيرة بفريق', B: 'عيادة بطبيب واحد', C: 'عيادة جديدة' };

/**
 * Uses the Arabic comma. It joins emails and whole phrases as well as names.
 */
export const joinNames = (names: readonly string[]) => names.join('، ');
export const marketNames = (markets: readonly string[]) =>
  joinNames(markets.map((code) => labelOf(MARKET_LABELS, code)));

/**
 * Follows Arabic counting: one clinic is named, two take the dual without a number, 3 to 10 take
 * the plural and larger numbers the singular. So 3 gives "3 عيادات" and 12 gives "12 عيادة". The
 * list is never empty, as rolesText creates a group only together with its first clinic.
 */
const inClinics = (names: readonly string[], formatNumber: (count: number) => string) => {
  if (names.length === 1) return names[0];
  if (names.length === 2) return 'عيادتين';
  return `${formatNumber(names.length)} ${names.length > 10 ? 'عيادة' : 'عيادات'}`;
};

/** An account's roles, as in "مالك في ٣ عيادات، طبيب في عيادة المرسى". */
export const rolesText = (
  memberships: readonly AppReviewMembership[],
  formatNumber: (count: number) => string,
): string => {
  // Groups clinics by role text. A Map keeps the order in which roles first appear, so the text
  // follows the order of the memberships.
  const clinicsOf = new Map<string, string[]>();
  for (const { roles, clinicName } of memberships) {
    // The finished text is the key, so a clinic where somebody is both owner and doctor forms a
    // group apart from those where they are only owner.
    const place = formatRoles(roles);
    // Clinics are added even if the name is already there, because the number of entries is what
    // gets counted.
    clinicsOf.set(place, [...(clinicsOf.get(place) ?? []), clinicName]);
  }
  // Owner in three clinics and doctor in one gives two phrases, the first with a count and the
  // second with the clinic's name. Without memberships the result is an empty text.
  return joinNames([...clinicsOf].map(([roles, names]) => `${roles} في ${inClinics(names, formatNumber)}`));
};

/**
 * Only Android differs. Any other store gets the heading "App Review Information" in reviewNotes.
 */
const SECTION_OF_STORE: Labels = { android: 'App access' };
/**
 * Stands in the notes when the password is no longer known. The brackets show the operator that
 * something has to be replaced before the notes are sent.
 */
const PASSWORD_TO_FILL_IN = '[enter the password of this copy]';

/** The notes that an operator pastes into the store's form. They are in English, for the reviewers. */
export const reviewNotes = (slot: AppReviewSlot, store: string, password: string | null): string => {
  // The first persona is the account that reviewers are told to use, so the order in the slot
  // matters.
  const [main, ...others] = slot.personas;
  // Without an account there is nothing to sign in with, so the notes are empty rather than half
  // filled.
  if (!main) return '';
  // Empty strings in this list are deliberate blank lines, so they must not be filtered out. The
  // main account's description continues a sentence and loses its capital: "Runs it" becomes "This
  // account runs it." The others keep theirs, as they follow a colon. The password appears once,
  // because all accounts of a slot share it.
  return [
    `Sign-in (${SECTION_OF_STORE[store] ?? 'App Review Information'})`,
    `Email: ${main.email}`,
    `Password: ${password ?? PASSWORD_TO_FILL_IN}`,
    '',
    `This account ${main.shows.charAt(0).toLowerCase()}${main.shows.slice(1)}.`,
    'All clinics, patients and amounts are fictional and generated for review. No message is ever sent to the patient phone numbers shown.',
    "The app is in Arabic (right-to-left). Each clinic uses its own country's currency, date and number formats.",
    ...(others.length > 0
      ? [
          '',
          'Other accounts (same password), if you want to check a specific role:',
          ...others.map(({ email, shows }) => `- ${email}: ${shows}`),
        ]
      : []),
    '',
    'Account deletion: Profile (الملف الشخصي) → Delete account (حذف الحساب). Deleting an account that owns a clinic schedules that clinic for deletion.',
  ].join('\n');
};

/** The functions take numbers that are already formatted, in the operator's digits. */
export const APP_REVIEW_COPY = {
  list: {
    title: 'مراجعة المتجر',
    add: 'مجموعة جديدة',
    emptyTitle: 'لا مجموعات بعد',
    emptySubtitle: 'المجموعة عيادات وحسابات ببيانات مُختلَقة، يدخل بها مراجعو المتجر لتجربة إصدار جديد.',
    // The count follows the noun and a colon, which spares the Arabic forms for one, two and many
    // that inClinics has to choose between.
    slots: (count: string) => `النسخ: ${count}`,
    lastSignIn: (time: string) => `آخر دخول: ${time}`,
    neverSignedIn: 'لا دخول بعد',
  },
  wizard: {
    title: 'مجموعة جديدة لمراجعة المتجر',
    setHint: 'اسم يميّز المجموعة من غيرها، والمتجر الذي يراجع الإصدار.',
    label: 'اسم المجموعة',
    labelPlaceholder: 'مثال: الإصدار ٤٫٢',
    store: 'المتجر',
    scopeHint: 'كل نسخة مستقلّة بعياداتها وحساباتها وكلمة مرورها: إن تغيّر شيء في واحدة، بقيت الأخرى كما هي.',
    slots: 'عدد النسخ',
    markets: 'الأسواق',
    dataHint: 'البيانات مُختلَقة كلها. يمكن ترك الحقلين فارغين، وهما لإعادة بيانات مجموعة سابقة كما كانت.',
    seed: 'البذرة',
    seedHelper: 'البذرة نفسها مع التاريخ نفسه تعطي البيانات نفسها.',
    anchorDate: 'تاريخ البيانات',
    anchorHelper: 'المواعيد موزّعة قبل هذا اليوم وبعده. إن تُرك فارغًا فهو اليوم.',
    reviewHint: 'هذا ما تحويه كل نسخة.',
    reason: 'سبب الإنشاء',
    submit: 'إنشاء المجموعة',
    stepUpReason: 'لإنشاء حسابات لمراجعي المتجر',
    stepUpFailed: 'لم يكتمل تأكيد الهوية، ولم تُنشأ المجموعة.',
    previewPending: 'لم تكتمل المعاينة بعد. يمكن إنشاء المجموعة فور ظهورها.',
  },
  preview: {
    // Both numbers stand after a colon, so the words stay the same for any amount.
    totals: (patients: string, appointments: string) => `المرضى: ${patients} · المواعيد: ${appointments}`,
    clinics: 'العيادات',
    accounts: 'الحسابات',
    loading: 'جارٍ تحضير المعاينة…',
  },
  set: {
    overview: 'نظرة عامة',
    status: 'الحالة',
    store: 'المتجر',
    created: 'وقت الإنشاء',
    createdBy: 'بطلب من',
    markets: 'الأسواق',
    tag: 'الوسم',
    seed: 'البذرة',
    anchorDate: 'تاريخ البيانات',
    specVersion: 'إصدار المواصفة',
    patients: (count: string) => `المرضى: ${count}`,
    emptyClinic: 'بلا مرضى',
    // Takes the slot's own number, not its position, as the server may list slots in any order.
    slot: (number: string) => `النسخة ${number}`,
    clinics: 'العيادات',
    accounts: 'الحسابات',
    clinicScheduled: 'حذفها مُجدوَل',
    clinicDeleted: 'محذوفة',
    lastSignIn: 'آخر دخول',
    neverSignedIn: 'لا دخول بعد',
    accountDeleted: 'الحساب محذوف',
    revealedTitle: 'كلمات المرور',
    revealedOnce: 'تظهر مرّة واحدة ولا تُحفظ في أي مكان، فالآن وقت نسخها.',
    password: 'نسخ كلمة المرور',
    hidePasswords: 'إخفاء كلمات المرور',
    copyNotes: 'نسخ ملاحظات المراجعة',
    notesCopied: 'نُسخت الملاحظات',
    notesNotCopied: 'لم نستطع نسخ الملاحظات.',
    notesNeedPassword: 'كلمة المرور لم تعد ظاهرة، فتُنسخ الملاحظات من دونها. عند الحاجة إليها يمكن تعيين كلمة جديدة.',
    rotate: 'كلمة مرور جديدة',
    rotateReason: 'لتغيير كلمة مرور حسابات المراجعة',
    rotateConfirmTitle: 'كلمة مرور جديدة لهذه النسخة؟',
    rotateConfirmMessage:
      'تتوقّف الكلمة الحالية فورًا، ويخرج من حسابات النسخة كل من دخل بها. إن كانت المراجعة جارية، فالمتجر بحاجة إلى الكلمة الجديدة.',
    rotateConfirmAction: 'تغيير',
    rotated: 'كلمة المرور الجديدة في أعلى الصفحة',
    // Takes the accounts as one text, already joined with joinNames. These accounts still exist
    // but kept their old password, unlike those of rotateMissing.
    rotatePartial: (accounts: string) => `بقيت كلمة المرور السابقة لهذه الحسابات: ${accounts}`,
    rotateMissing: (accounts: string) => `حسابات لم تعد موجودة: ${accounts}`,
    rotateFailed: 'تعذّر تغيير كلمة المرور. يمكن تكرار المحاولة.',
    rotateStepUpFailed: 'لم يكتمل تأكيد الهوية، ولم تتغيّر كلمة المرور.',
    staleTitle: 'توقّف العمل على هذه المجموعة',
    staleSubtitle: 'لم يتقدّم منذ مدّة. يمكن حذفها وإنشاء غيرها.',
    failedTitle: 'لم يكتمل إنشاء المجموعة',
    failedSubtitle: 'يمكن حذفها وإنشاء غيرها.',
    cleanupIncompleteTitle: 'لم يكتمل حذف المجموعة',
    cleanupIncompleteSubtitle: 'قد يبقى منها عيادات أو حسابات. يمكن تكرار الحذف.',
    cleaningUpTitle: 'جارٍ حذف العيادات والحسابات…',
    generating: 'جارٍ إنشاء العيادات والحسابات…',
    revokedTitle: 'حُذفت المجموعة',
    revokedSubtitle: 'لم يبقَ شيء من عياداتها وحساباتها.',
    notFound: 'المجموعة غير موجودة',
    notFoundSubtitle: 'ربما كان الرابط ناقصًا. المجموعات كلها في صفحة مراجعة المتجر.',
    menu: 'خيارات المجموعة',
  },
  revoke: {
    action: 'حذف المجموعة',
    title: 'حذف المجموعة',
    helper: 'تُحذف عيادات المجموعة وحساباتها نهائيًّا، ولا يعود بإمكان مراجعي المتجر الدخول بها.',
    reason: 'سبب الحذف',
    reasonPlaceholder: 'مثال: انتهت مراجعة الإصدار',
    submit: 'حذف المجموعة',
    stepUpReason: 'لحذف عيادات المراجعة وحساباتها',
    stepUpFailed: 'لم يكتمل تأكيد الهوية، ولم تُحذف المجموعة.',
  },
} as const;

/*
 * Holds the Arabic texts of the clone screens, with no logic beyond the label that counts chosen
 * clinics. The two records translate a job's stage and status by key; being typed over the full
 * unions, they stop compiling when a stage or status is added without a label. CLONE_COPY groups
 * the rest by part of the screen, and as const makes its strings read-only literals.
 */
import type { CloneStage } from '@quorvelane/superadmin-db/clones';
import type { JobStatus } from '@quorvelane/superadmin-db/consoleJobs';

export const CLONE_STAGE_LABELS: Readonly<Record<CloneStage, string>> = {
  reading: 'قراءة بيانات العيادة',
  checking: 'التحقّق قبل الكتابة',
  accounts: 'إنشاء الحسابات',
  writing: 'كتابة البيانات',
  documents: 'رفع المستندات',
};

export const CLONE_STATUS_LABELS: Readonly<Record<JobStatus, string>> = {
  queued: 'بانتظار البدء',
  running: 'جارٍ الاستنساخ…',
  succeeded: 'النسخة جاهزة',
  failed: 'تعذّر إتمام الاستنساخ',
  cleaning_up: 'جارٍ الحذف…',
  cleaned: 'حُذفت النسخة',
};

/** "عيادتان مختارتان" */
export const selectedClinicsLabel = (count: number, formatNumber: (count: number) => string): string => {
  // The texts for none, one and two express the count in words, so formatNumber isn't called for
  // them.
  if (count === 0) return 'لم تختر أي عيادة بعد';
  if (count === 1) return 'عيادة واحدة مختارة';
  if (count === 2) return 'عيادتان مختارتان';
  // Arabic takes the plural after 3 to 10 and the singular after 11: 10 gives عيادات, 11 gives
  // عيادة.
  return `${formatNumber(count)} ${count > 10 ? 'عيادة مختارة' : 'عيادات مختارة'}`;
};

/**
 * The limits are written into these texts by hand: ٥ in helper and overCap, ٣ in tooShort.
 * Changing MAX_CLONED_CLINICS or REASON_LENGTH.min needs the same change here, or the form
 * enforces one number and states another.
 */
export const CLONE_COPY = {
  section: {
    title: 'استنساخ العيادات',
    subtitle: 'نسخة مموّهة من عيادة حقيقية، مع حسابات تجريبية تُحذف تلقائيًا',
  },
  page: { title: 'استنساخ العيادات' },
  organizations: {
    step: 'العيادات',
    heading: 'اختر العيادات المصدر',
    helper: 'كل عيادة تختارها تُنسخ إلى عيادة جديدة مستقلّة ببيانات مموّهة. يمكنك اختيار حتى ٥ عيادات.',
    label: 'العيادات المصدر',
    placeholder: 'بحث',
    noResults: 'لا توجد عيادات مطابقة',
    noneInScope: 'لا توجد عيادات يمكنك استنساخها',
    overCap: 'لا يمكن استنساخ أكثر من ٥ عيادات في عملية واحدة',
  },
  reason: {
    step: 'السبب',
    label: 'سبب الاستنساخ',
    placeholder: 'مثال: تحضير بيانات لعرض تجريبي، أو تتبّع خلل أبلغت عنه العيادة',
    helper: 'يُحفظ هذا السبب في سجلّ تدقيق المنصّة.',
    empty: 'اذكر سبب الاستنساخ',
    tooShort: 'السبب قصير جدًا — اكتب ٣ أحرف على الأقل',
    tooLong: 'السبب طويل جدًا',
  },
  review: {
    step: 'المراجعة',
    heading: 'راجع قبل البدء',
    patients: 'عدد المرضى',
    members: 'عدد الأعضاء',
    size: 'الحجم التقريبي',
    expiryLabel: 'الحذف التلقائي',
    warning:
      'تُنشئ هذه العملية صفوفًا جديدة مشتقّة من بيانات عيادة حقيقية. الأسماء والأرقام والمبالغ مموّهة، لكن بنية البيانات وتواريخها كما هي — لا تشارك هذه النسخة أو حساباتها مع أحد خارج المنصّة.',
  },
  submit: { idle: 'ابدأ الاستنساخ', pending: 'جارٍ الاستنساخ…' },
  result: {
    heading: 'النسخة جاهزة',
    magicLink:
      'تسجيل الدخول بهذه الحسابات يكون برابط أو رمز تحقّق يصل إلى بريدك أنت — كل عنوان هنا مشتقّ من بريدك الإلكتروني، ولا يصل إلى أحد غيرك.',
    columnEmail: 'البريد الإلكتروني',
    columnType: 'النوع',
    copy: 'نسخ البريد',
    copied: 'تم النسخ',
    copyAll: 'نسخ كل العناوين',
  },
  errors: {
    generic: 'تعذّر إتمام الاستنساخ، وأُزيل ما أُنشئ منه. حاول مرة أخرى، وإن تكرّر الخطأ راجع سجلّ تدقيق المنصّة.',
  },
  cleanup: {
    button: 'حذف النسخة الآن',
    title: 'حذف النسخة وحساباتها؟',
    body: 'تُحذف العيادة المستنسخة وكل حساباتها فورًا بدل انتظار الحذف التلقائي. لا يمسّ هذا العيادة الأصلية ولا بياناتها.',
    reasonLabel: 'سبب الحذف',
    reasonPlaceholder: 'مثال: انتهى العرض التجريبي',
    confirm: 'حذف',
    started: 'بدأ حذف النسخة وحساباتها.',
  },
} as const;

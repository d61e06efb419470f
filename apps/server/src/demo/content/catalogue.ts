/*
 * Holds the made-up content of a demo clinic as plain data: services with prices, labels, chairs,
 * labs, monthly expenses, exchange rates, notes and tasks. Amounts are in dollars unless a
 * currency stands beside them, and the rates turn others into dollars by division: 45,000 at 118
 * to the dollar are about 381. The rate table must have an entry for each currency of the enum but
 * the dollar, so a new currency there fails the type check until it gets one.
 */
import type { Enum } from '@quorvelane/domain/enums';

/**
 * One treatment that the clinic offers. The optional fields are left out, not set to false or an
 * empty list, when they don't apply.
 */
export type Service = {
  name: string;
  category: string;
  /** In US dollars; of a tooth when `perTooth` is set. */
  price: number;
  /**
   * Decides what the price means: a bridge at 90 over three teeth costs 270, while a full denture
   * costs 250 as a whole.
   */
  perTooth?: true;
  minutes: number;
  /** How often it is done, compared with the others. */
  weight: number;
  /**
   * Independent of the number of steps: the root canal treatment has three steps in two visits,
   * and the braces have eight visits without any steps.
   */
  visits: number;
  /**
   * Values of the domain's enum, so a misspelt one fails the type check. Here they keep the wisdom
   * tooth extraction to back teeth and the pulpotomy to primary teeth.
   */
  restrictions?: Enum<'treatments_restrictions'>[];
  /**
   * In the order in which they are done.
   */
  steps?: string[];
  /** The lab's work that it needs, and what the lab takes for it. */
  lab?: { service: string; price: number };
};

/**
 * The weights add up to 106, not to 100, so each is a share of the sum: the cosmetic filling with
 * 22 is about a fifth of the work. A service can be added without changing the other weights,
 * though it makes all other shares a little smaller. Lab prices stay below what the patient pays,
 * such as 35 of 140 for the zirconia crown.
 */
export const SERVICES: Service[] = [
  { name: 'معاينة واستشارة', category: 'تشخيص', price: 10, minutes: 20, weight: 10, visits: 1 },
  { name: 'صورة بانوراما', category: 'تشخيص', price: 15, minutes: 15, weight: 4, visits: 1 },
  { name: 'تقليح وتلميع', category: 'وقاية', price: 25, minutes: 30, weight: 14, visits: 1 },
  { name: 'تطبيق فلورايد', category: 'وقاية', price: 15, minutes: 20, weight: 3, visits: 1 },
  { name: 'حشوة تجميلية', category: 'ترميم', price: 30, perTooth: true, minutes: 45, weight: 22, visits: 1 },
  { name: 'حشوة أملغم', category: 'ترميم', price: 20, perTooth: true, minutes: 40, weight: 4, visits: 1 },
  {
    name: 'معالجة لبّية',
    category: 'لبّية',
    price: 60,
    perTooth: true,
    minutes: 60,
    weight: 14,
    visits: 2,
    steps: ['فتح الحجرة وتحديد الطول', 'تحضير الأقنية', 'حشو الأقنية'],
  },
  {
    name: 'تاج زيركون',
    category: 'تعويضات',
    price: 140,
    perTooth: true,
    minutes: 60,
    weight: 8,
    visits: 3,
    steps: ['تحضير وطبعة', 'تجربة', 'تثبيت'],
    lab: { service: 'تاج زيركون', price: 35 },
  },
  {
    name: 'جسر خزفي معدني',
    category: 'تعويضات',
    price: 90,
    perTooth: true,
    minutes: 60,
    weight: 3,
    visits: 3,
    lab: { service: 'وحدة خزف معدني', price: 18 },
  },
  {
    name: 'جهاز متحرك كامل',
    category: 'تعويضات',
    price: 250,
    minutes: 45,
    weight: 2,
    visits: 4,
    lab: { service: 'جهاز كامل أكريل', price: 70 },
  },
  { name: 'قلع بسيط', category: 'جراحة', price: 20, perTooth: true, minutes: 30, weight: 8, visits: 1 },
  {
    name: 'قلع ضرس عقل',
    category: 'جراحة',
    price: 50,
    perTooth: true,
    minutes: 60,
    weight: 4,
    visits: 1,
    restrictions: ['posterior'],
  },
  {
    name: 'زرعة سنّية',
    category: 'جراحة',
    price: 450,
    perTooth: true,
    minutes: 90,
    weight: 2,
    visits: 3,
    steps: ['غرس', 'كشف', 'تاج الزرعة'],
  },
  { name: 'تبييض الأسنان', category: 'تجميل', price: 150, minutes: 75, weight: 3, visits: 1 },
  { name: 'تقويم ثابت', category: 'تقويم', price: 900, minutes: 30, weight: 2, visits: 8 },
  {
    name: 'بتر لبّ لسن مؤقت',
    category: 'أطفال',
    price: 30,
    perTooth: true,
    minutes: 40,
    weight: 3,
    visits: 1,
    restrictions: ['primary_dentition'],
  },
];

/**
 * Pairs of label and colour, read by position. The const assertion keeps them as readonly pairs;
 * without it they would widen to arrays of strings whose second entry need not exist.
 */
export const PATIENT_LABELS = [
  ['حسّاسية بنسلين', '#b3382a'],
  ['تقويم', '#2f7680'],
  ['VIP', '#7a4f9a'],
  ['تأمين صحّي', '#315dc4'],
  ['يحتاج متابعة', '#a26914'],
] as const;
export const TREATMENT_LABELS = [
  ['استعجال', '#b3382a'],
  ['بانتظار المخبر', '#a26914'],
  ['ضمان', '#296f4f'],
] as const;
export const CHAIRS = [
  ['الكرسي الأول', '#2f7680'],
  ['الكرسي الثاني', '#a55929'],
  ['غرفة الجراحة', '#384ba8'],
] as const;
/**
 * Phone numbers are in international form, with the plus sign and without spaces.
 */
export const LABS = [
  { name: 'مخبر النور للتعويضات', address: 'دمشق، البرامكة', phone: '+963112123456' },
  { name: 'مخبر الفن السنّي / حلب', address: 'حلب، العزيزية', phone: '+963212654321' },
] as const;

/** What the clinic spends each month: amounts in the new Syrian pound, or in dollars. */
export const EXPENSES = [
  { name: 'إيجار العيادة', color: '#384ba8', amount: 400, currency: 'USD', perMonth: 1 },
  { name: 'رواتب', color: '#30767f', amount: 45_000, currency: 'SYP_adjusted2026', perMonth: 2 },
  { name: 'كهرباء ومولّدة', color: '#a26914', amount: 12_000, currency: 'SYP_adjusted2026', perMonth: 1 },
  { name: 'موادّ سنّية', color: '#296f4f', amount: 180, currency: 'USD', perMonth: 2 },
  { name: 'صيانة', color: '#b3382a', amount: 5_000, currency: 'SYP_adjusted2026', perMonth: 1 },
  { name: 'ضيافة ونظافة', color: '#7a4f9a', amount: 2_500, currency: 'SYP_adjusted2026', perMonth: 2 },
] as const;
/** Its amounts lie with the treatments that caused them. */
export const LAB_EXPENSES = ['دفعات المخابر', '#68768a'] as const;

/**
 * Short remarks that fit many treatments. One of them names a tooth shade, which suits a filling
 * or a crown better than an extraction.
 */
export const TREATMENT_NOTES = [
  'تخدير موضعي، لا نزف.',
  'يحتاج صورة ذروية بعد ستّة أشهر.',
  'اللون A2 حسب الدليل.',
  'ألم خفيف عند القرع، وُصف مسكّن.',
  'شُرحت الخطّة للمريض ووافق عليها.',
];

/** How many units of each currency one US dollar gives. */
export const UNITS_PER_DOLLAR: Record<Exclude<Enum<'Currency'>, 'USD'>, number> = {
  EUR: 0.86,
  SYP: 11_800,
  GBP: 0.75,
  AED: 3.67,
  SYP_adjusted2026: 118,
  SAR: 3.75,
  EGP: 47.5,
  JOD: 0.709,
  LBP: 89_500,
  IQD: 1310,
  ILS: 3.3,
  KWD: 0.307,
  QAR: 3.64,
  BHD: 0.376,
  OMR: 0.385,
  YER: 239,
  LYD: 5.45,
  TND: 2.95,
  DZD: 130,
  MAD: 9.2,
  MRU: 39.8,
  SDG: 600,
  SOS: 571,
  DJF: 178,
  KMF: 424,
};

/**
 * Some tasks mention things from the tables above, such as the zirconia crown and the first lab.
 * Whoever renames those should change the task as well, or it speaks of something that the clinic
 * doesn't have.
 */
export const TASKS = [
  'الاتصال بمريض الجسر لتأكيد اللون',
  'طلب قفّازات ومخدّر من المستودع',
  'متابعة تاج الزيركون مع مخبر النور',
  'صيانة الضاغط',
  'إرسال فاتورة التأمين الصحّي',
  'تذكير أهل جنى بموعد التقويم',
  'مراجعة المرضى الذين لم يكملوا المعالجة',
  'تجديد رخصة العيادة',
] as const;

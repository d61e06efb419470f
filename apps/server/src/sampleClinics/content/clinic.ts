import type { Enum } from '@quorvelane/domain/enums';

export const PATIENT_LABELS = [
  ['حسّاسية بنسلين', '#ef4444'],
  ['تقويم', '#14b8a6'],
  ['VIP', '#a855f7'],
  ['تأمين صحّي', '#3b82f6'],
  ['يحتاج متابعة', '#f59e0b'],
] as const;
export const TREATMENT_LABELS = [
  ['استعجال', '#ef4444'],
  ['بانتظار المخبر', '#f59e0b'],
  ['ضمان', '#22c55e'],
] as const;
export const CHAIR_COLORS = ['#14b8a6', '#f97316', '#786bb0', '#ec4899'] as const;

/** What the clinic spends each month, in US dollars. */
export type Expense = {
  name: string;
  color: string;
  price: number;
  perMonth: number;
  /** Rather than in the currency of the clinic's prices. */
  isPaidInCash: boolean;
  notes: string | null;
};
export const RENT = {
  name: 'إيجار',
  color: '#6366f1',
  price: 220,
  perMonth: 1,
  isPaidInCash: false,
  notes: 'إيجار الشهر',
};
export const MATERIAL = {
  name: 'مواد طبية',
  color: '#22c55e',
  price: 60,
  perMonth: 2,
  isPaidInCash: false,
  notes: null,
};
export const EXPENSES: readonly Expense[] = [
  RENT,
  { name: 'رواتب', color: '#14b8a6', price: 170, perMonth: 1, isPaidInCash: true, notes: 'راتب المساعدة' },
  { name: 'كهرباء وماء', color: '#eab308', price: 45, perMonth: 2, isPaidInCash: true, notes: 'اشتراك المولّدة' },
  MATERIAL,
  { name: 'صيانة', color: '#ef4444', price: 30, perMonth: 1, isPaidInCash: true, notes: null },
  { name: 'تسويق', color: '#a855f7', price: 25, perMonth: 1, isPaidInCash: true, notes: 'إعلان ممول' },
];
export const LAB_EXPENSES = { name: 'مخابر', color: '#78716c' } as const;

export type Task = {
  description: string;
  notes?: string;
  /** Without a day, the task is due at some time. */
  day?: number;
  /** Without minutes, the task is due on the whole day. */
  minutes?: number;
  reminderMinutes?: number;
  isDone?: true;
};
export const TASKS: readonly Task[] = [
  { description: 'الاتصال بمريض الجسر لتأكيد اللون', day: -2, minutes: 12 * 60 },
  { description: 'طلب قفّازات ومخدّر من المستودع', day: -1 },
  { description: 'متابعة تاج الزيركون مع مخبر النور', day: 0, minutes: 13 * 60, reminderMinutes: 11 * 60 },
  { description: 'إرسال فاتورة التأمين الصحّي', day: 0, notes: 'الملف مع نسخة الهوية في الدرج الأول' },
  { description: 'تذكير أهل جنى بموعد التقويم', day: 1, minutes: 18 * 60 },
  { description: 'صيانة الضاغط', day: 4, reminderMinutes: 9 * 60 },
  { description: 'جرد مواد الطبعات', day: 9, minutes: 15 * 60 + 30 },
  { description: 'تجديد رخصة العيادة', day: 30 },
  { description: 'مراجعة المرضى الذين لم يكملوا المعالجة' },
  { description: 'شراء مصباح احتياطي للكرسي الثاني' },
  { description: 'تعقيم أدوات الجراحة', day: -1, minutes: 19 * 60, isDone: true },
  { description: 'إيداع صندوق الأسبوع', day: -3, isDone: true },
];

type Hours = readonly (readonly [from: number, to: number])[];
export type Week = Readonly<Partial<Record<Enum<'day_of_week'>, Hours>>>;

const LONG_DAY: Hours = [[10 * 60, 20 * 60]];
const SPLIT_DAY: Hours = [
  [10 * 60, 14 * 60],
  [16 * 60, 20 * 60],
];

export const OPENING_HOURS: Week = {
  saturday: LONG_DAY,
  sunday: LONG_DAY,
  monday: LONG_DAY,
  tuesday: LONG_DAY,
  wednesday: LONG_DAY,
  thursday: [[10 * 60, 16 * 60]],
};
/** On what terms the doctors work, the owner first; without hours it's whenever the clinic is open. */
export const DOCTORS: readonly {
  hours?: Week;
  share: number;
  paidEveryDays: number;
  prefers?: Enum<'day_period'>;
}[] = [
  { share: 0.5, paidEveryDays: 30 },
  {
    hours: { ...OPENING_HOURS, sunday: SPLIT_DAY, tuesday: SPLIT_DAY },
    share: 0.4,
    paidEveryDays: 180,
    prefers: 'afternoon',
  },
  {
    hours: {
      saturday: SPLIT_DAY,
      monday: [[14 * 60, 20 * 60]],
      wednesday: SPLIT_DAY,
      thursday: [[10 * 60, 16 * 60]],
    },
    share: 0.5,
    paidEveryDays: 30,
  },
];

export type BlockedTime = {
  /** Which one, the owner first; without one it's the whole clinic. */
  doctor?: number;
  day: number;
  /** One if left out. */
  days?: number;
  /** Without hours it's the whole day. */
  hours?: readonly [from: number, to: number];
  reason: string;
};

/** When nobody is booked. */
export const BLOCKED_TIMES: readonly BlockedTime[] = [
  { doctor: 1, day: 3, hours: [14 * 60, 16 * 60], reason: 'محاضرة في الكلية' },
  { doctor: 0, day: 10, reason: 'مؤتمر نقابة أطباء الأسنان' },
  { day: 24, reason: 'عطلة رسمية' },
  { doctor: 1, day: -40, reason: 'إجازة' },
  { day: -90, reason: 'صيانة العيادة' },
];

/** The same on the days of this week and the next, when nobody would be booked anyway. */
export const BLOCKED_WEEKDAYS: Readonly<Partial<Record<Enum<'day_of_week'>, Omit<BlockedTime, 'day'>>>> = {
  sunday: { doctor: 1, hours: [14 * 60 + 15, 15 * 60 + 45], reason: 'لقاء مع مندوب المواد' },
  tuesday: { doctor: 2, reason: 'مؤتمر' },
  friday: { reason: 'تعقيم شامل للعيادة' },
};

export const TASKS_OF_SECOND_CLINIC: readonly Task[] = [
  { description: 'تركيب لوحة العيادة', day: 2 },
  { description: 'الاتفاق مع مخبر في حلب', day: -1, minutes: 11 * 60 },
];

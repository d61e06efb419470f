const TREATMENTS = { one: 'معالجة واحدة', two: 'معالجتين', few: 'معالجات', many: 'معالجة', other: 'معالجة' };
const WORKS = { one: 'عمل واحد', two: 'عملين', few: 'أعمال', many: 'عملًا', other: 'عمل' };

/** How what is paid is called: a patient's treatments, the work of a lab, or treatments that a doctor earns by. */
export const quickPaymentTexts = {
  patient: { title: 'المعالجات القابلة للدفع', counted: TREATMENTS, empty: 'لا معالجات قابلة للدفع' },
  'lab-payment': { title: 'الأعمال القابلة للدفع', counted: WORKS, empty: 'لا أعمال قابلة للدفع' },
  'member-payout': { title: 'المعالجات القابلة للدفع', counted: TREATMENTS, empty: 'لا معالجات قابلة للدفع' },
};

export type QuickPaymentVariant = keyof typeof quickPaymentTexts;

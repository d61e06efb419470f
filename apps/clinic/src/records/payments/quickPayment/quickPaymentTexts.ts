/**
 * Holds the Arabic texts of a payment form, one entry per variant. The entries share the same six
 * keys, so a form can pick an entry once and read its texts without further cases. `counted` is a
 * noun in its plural forms, keyed by plural category.
 */
const TREATMENTS = { one: 'معالجة واحدة', two: 'معالجتين', few: 'معالجات', many: 'معالجة', other: 'معالجة' };
const WORKS = { one: 'عمل واحد', two: 'عملين', few: 'أعمال', many: 'عملًا', other: 'عمل' };

/**
 * The texts of a payment form, by what is paid: a patient's treatments, lab work, or a doctor's shares of treatments.
 */
export const quickPaymentTexts = {
  patient: {
    title: 'المعالجات القابلة للدفع',
    left: 'مجموع الباقي',
    plural: 'المعالجات',
    counted: TREATMENTS,
    empty: 'لا معالجات قابلة للدفع',
    settled: 'دُفعت معالجات هذا المريض كلها، أو لم تُسجَّل له معالجة بعد.',
  },
  'lab-payment': {
    title: 'الأعمال القابلة للدفع',
    left: 'المتبقّي للمخبر',
    plural: 'الأعمال',
    counted: WORKS,
    empty: 'لا أعمال قابلة للدفع',
    settled: 'دُفعت أعمال هذا المخبر كلها، أو لم يُسجَّل له عمل بعد.',
  },
  'member-payout': {
    title: 'المعالجات القابلة للدفع',
    left: 'المتبقي للطبيب',
    plural: 'المعالجات',
    counted: TREATMENTS,
    empty: 'لا معالجات قابلة للدفع',
    settled: 'دُفعت الحصة من المعالجات كلها، أو لم تُستحقّ حصة بعد.',
  },
};

/**
 * Follows the keys above: a new entry joins the union by itself.
 */
export type QuickPaymentVariant = keyof typeof quickPaymentTexts;

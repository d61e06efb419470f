import { type CurrencyRate, convertAmount } from '@quorvelane/domain/currencies';
import { readAmount } from '#/utils/evaluateExpression';
import { type AmountText, excessQuestion } from '../excessQuestion';
import { keptRate, type PaymentRecord, type PaymentRow } from './paymentRecord';

type Options = {
  record: PaymentRecord;
  opened: PaymentRecord;
  /** The payment that is being corrected. */
  stored: PaymentRow | null;
  /** Undefined for credit, which is for no treatment. */
  treatment: { amount: number | null; currency: string | null; remaining_amount: number | null } | undefined;
  /** From the payment's currency into the treatment's; none where they are the same. */
  rate: CurrencyRate | null | undefined;
  write: AmountText;
};

const moneyOf = ({ amount, currency }: PaymentRecord) => ({
  amount: readAmount(amount) ?? 0,
  currency: currency ?? '',
});

/** The question to ask before storing a payment, new or corrected, that looks like a mistake. */
export const questionForPayment = ({ record, opened, stored, treatment, rate: found, write }: Options) => {
  const [before, now] = [moneyOf(opened), moneyOf(record)];
  if (!treatment) {
    if (!stored || before.currency === now.currency || before.amount !== now.amount) return undefined;
    return { title: 'تغيير العملة', message: `كان المبلغ ${write(before)}، وسيصبح ${write(now)}.` };
  }
  const { amount: price, currency, remaining_amount: remaining } = treatment;
  if (!record.paid_at || !currency || price === null) return undefined;
  const isCounted = Boolean(stored?.paid_at) && stored?.treatment_id === record.treatment_id;
  if (isCounted && before.amount === now.amount && before.currency === now.currency) return undefined;
  const counted = isCounted && stored?.currency === currency ? (stored.amount ?? 0) : 0;
  const rate = keptRate(opened, record) ?? found;
  const worth = rate ? convertAmount(now.amount, now.currency, currency, rate) : now.amount;
  const left = (remaining ?? 0) + counted;
  return excessQuestion({ paid: worth, left, currency, of: 'الباقي على المعالجة', write });
};

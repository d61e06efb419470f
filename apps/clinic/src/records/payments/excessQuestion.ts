import { roundToCents } from '@quorvelane/domain/currencies';

export type AmountText = (money: { amount: number; currency: string }) => string;

type Options = {
  paid: number;
  /** What can still be paid, without this payment. */
  left: number;
  currency: string;
  /** Names `left` in the question, as "الباقي على المعالجة". */
  of: string;
  write: AmountText;
};

const CENT = 0.01;

/** The question to ask when more would be paid than is left; undefined when it isn't. */
export const excessQuestion = ({ paid, left, currency, of, write }: Options) => {
  const excess = roundToCents(paid - Math.max(left, 0));
  return excess > CENT
    ? { title: 'زيادة عن المستحقّ', message: `المبلغ أكبر من ${of} بمقدار ${write({ amount: excess, currency })}.` }
    : undefined;
};

import { type AmountValue, readAmount } from '#/utils/evaluateExpression';

type Cost = { amount: AmountValue; currency: string | null | undefined };
type Change = { stored: Cost; entered: Cost; defaultCurrency: string };

/** The cost's currency before and after a change; undefined if neither amount nor currency changes. */
export const currenciesOfCostChange = ({ stored, entered, defaultCurrency }: Change) => {
  const after = entered.currency || defaultCurrency;
  const before = stored.currency || after;
  const isSame = before === after && readAmount(stored.amount) === (readAmount(entered.amount) ?? 0);
  return isSame ? undefined : { before, after };
};

type Money = { amount: number; currency: string };

const TOLERANCE = 0.01;

/**
 * The question to ask before the cost of paid lab work changes; undefined if the payments still fit. `before` and
 * `after` are what the lab's account counts as paid, in the old and in the new currency.
 */
export const questionForPaidCost = (
  entered: AmountValue,
  { before, after }: { before: Money; after: Money },
  write: (money: Money) => string,
) => {
  const recorded = (money: Money) => `سُجِّلت دفعات لهذا العمل المخبري بقيمة ${write(money)}.`;
  const amount = readAmount(entered) ?? 0;
  const excess = after.amount - amount;
  const correct = 'صحّح الدفعات من صفحة المخبر بعد الحفظ.';
  if (before.currency !== after.currency && before.amount > 0) {
    const counted =
      after.amount > 0
        ? `بعد تغيير العملة يُحتسب منها في حساب المخبر ${write(after)}، كما حُوّلت عند تسجيلها.`
        : `لم يُسجَّل ما تساويه بالعملة الجديدة، فلن تُحتسب في حساب المخبر. ${correct}`;
    const tooMuch = `المدفوع أكبر من التكلفة الجديدة بمقدار ${write({ ...after, amount: excess })}. ${correct}`;
    return {
      title: 'تغيير عملة عمل مخبري مدفوع',
      message: [recorded(before), counted, ...(excess > TOLERANCE ? [tooMuch] : [])].join(' '),
      confirmLabel: 'تغيير العملة',
    };
  }
  if (after.amount <= 0 || excess <= TOLERANCE) return undefined;
  return {
    title: 'التكلفة أقل من المدفوع',
    message: `${recorded(after)} بعد خفض التكلفة إلى ${write({ ...after, amount })} سيصبح المدفوع أكبر من التكلفة بمقدار ${write({ ...after, amount: excess })}. ${correct}`,
    confirmLabel: 'حفظ التكلفة الجديدة',
  };
};

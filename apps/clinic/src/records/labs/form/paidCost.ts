import { type AmountValue, readAmount } from '../../../utils/evaluateExpression';

type Cost = { amount: AmountValue; currency: string | null | undefined };
type Change = { stored: Cost; entered: Cost; defaultCurrency: string };

/** The currency in which payments count for a cost that changes; undefined where it stays as it is. */
export const paidCurrencyOfChange = ({ stored, entered, defaultCurrency }: Change): string | undefined => {
  const currency = entered.currency || defaultCurrency;
  const isSame =
    (stored.currency || currency) === currency && readAmount(stored.amount) === (readAmount(entered.amount) ?? 0);
  return isSame ? undefined : stored.currency || currency;
};

const TOLERANCE = 0.01;

/** What to ask before lab work that was paid for gets another cost; undefined where nothing is wrong with it. */
export const questionForPaidCost = (
  { stored, entered, defaultCurrency }: Change,
  paid: number,
  write: (amount: number) => string,
) => {
  if (paid <= 0) return undefined;
  const recorded = `سُجِّلت دفعات لهذا العمل المخبري بقيمة ${write(paid)}.`;
  if (stored.currency && stored.currency !== (entered.currency || defaultCurrency)) {
    return {
      title: 'تغيير عملة عمل مخبري مدفوع',
      message: `${recorded} تغيير العملة سيفصل هذه الدفعات عن تكلفة العمل، فتبقى محسوبة على العملة السابقة. عدّل الدفعات من صفحة المخبر بعد الحفظ.`,
      confirmLabel: 'تغيير العملة',
    };
  }
  const amount = readAmount(entered.amount) ?? 0;
  if (amount >= paid - TOLERANCE) return undefined;
  return {
    title: 'التكلفة أقل من المدفوع',
    message: `${recorded} بعد خفض التكلفة إلى ${write(amount)} سيصبح المدفوع أكبر من التكلفة بمقدار ${write(paid - amount)}. صحّح الدفعات من صفحة المخبر بعد الحفظ.`,
    confirmLabel: 'حفظ التكلفة الجديدة',
  };
};

import { roundToCents } from '@quorvelane/domain/currencies';
import { isBlank } from '#/components/forms/validators';
import { type AmountValue, readAmount } from '#/utils/evaluateExpression';
import type { AmountText } from '../excessQuestion';
import type { PaymentItem } from '../paymentItem';
import { ROUNDING_TOLERANCE } from './distributeQuickPayment';
import type { PayableRow } from './quickPaymentItems';
import type { CreditDeposit } from './submitQuickPayment';

/** What can be paid, page by page. */
export type Payables = {
  items: readonly PayableRow[];
  loadMore: () => unknown;
  loadingState: 'loading' | 'idle';
  hasMore: boolean;
  /** The device still downloads the clinic: nobody knows yet what is owed. */
  isArriving: boolean;
};

export const NO_PAYABLES: Payables = {
  items: [],
  loadMore: () => {},
  loadingState: 'loading',
  hasMore: false,
  isArriving: false,
};

/** What every form holds whose amount pays for several things. */
export type PaymentFormValues = {
  organizationId: string;
  amount: AmountValue;
  currency: string;
  wallet_key?: string | null;
  notes?: string | null;
  paid_at?: string | null;
  treatments: Payables;
  showOnlySelectedCurrency?: boolean;
  /** Who gets how much of the amount. */
  treatmentAmountsById: readonly PaymentItem[];
  /** It is not known yet: rates or further treatments are being read, or downloaded. */
  isSharingOut?: boolean;
};

export type QuickPaymentValues = PaymentFormValues & {
  patient_profile_id: string;
  addExcessToBalance?: boolean;
  /** Then there is nothing to decide: all of it becomes credit. */
  isNothingOwed?: boolean;
};

const isExcessKept = ({ addExcessToBalance, isNothingOwed }: QuickPaymentValues) =>
  addExcessToBalance || isNothingOwed || false;

/** What was entered, as it can be paid: nobody hands over a third of a cent. */
export const enteredAmountOf = (amount: AmountValue): number | null => {
  const entered = readAmount(amount);
  return entered === null ? null : roundToCents(entered);
};

export const sharedOutAmount = (items: readonly PaymentItem[]) =>
  roundToCents(items.reduce((sum, { enteredAmount, amount }) => sum + (enteredAmount ?? amount), 0));

const STILL_ARRIVING = 'نُحضّر بيانات الدفعات من السحابة. يمكن الحفظ حين تكتمل.';

type Refusals = {
  nothingChosen: string;
  tooMuch: string;
  /** Names what can be paid instead; absent where more than that may become credit. */
  amountText?: AmountText;
};

/** What is wrong with an amount, and with who gets it. */
export const validatePayment = (
  { amount: typed, currency, treatmentAmountsById: items, isSharingOut, treatments }: PaymentFormValues,
  { nothingChosen, tooMuch, amountText }: Refusals,
): Record<string, string> => {
  const errors: Record<string, string> = {};
  const amount = enteredAmountOf(typed);
  if (isBlank(typed)) errors.amount = 'يجب إدخال المبلغ';
  else if (amount === null || amount <= 0) errors.amount = 'يجب إدخال مبلغ أكبر من صفر';
  // A download may take long: nobody waits for it, or has a payment saved that was never seen shared out.
  if (isSharingOut && treatments.isArriving) errors.amount ??= STILL_ARRIVING;
  // What is not known yet is judged when it is.
  if (isSharingOut) return errors;
  if (items.length === 0) errors.treatmentAmountsById = nothingChosen;
  const most = sharedOutAmount(items);
  if (!errors.amount && most + ROUNDING_TOLERANCE < (amount ?? 0)) {
    errors.amount =
      amountText && most > 0 ? `لا يمكن تسديد أكثر من ${amountText({ amount: most, currency })}` : tooMuch;
  }
  return errors;
};

export const validateQuickPayment = (values: QuickPaymentValues): Record<string, string> => {
  const isPatientKnown = Boolean(values.patient_profile_id);
  // Nobody owes anything before it is said who pays.
  const isSharingOut = values.isSharingOut || isExcessKept(values) || !isPatientKnown;
  return {
    ...(!isPatientKnown && { patient_profile_id: 'يجب اختيار المريض' }),
    ...validatePayment(
      { ...values, isSharingOut },
      {
        nothingChosen: 'يجب اختيار معالجة على الأقل',
        tooMuch: 'المبلغ المُدخَل أكبر من إجمالي المبالغ القابلة للسداد للمعالجات بهذه العملة',
      },
    ),
  };
};

/** What becomes the patient's credit. */
export const creditDepositOf = (values: QuickPaymentValues): CreditDeposit | null => {
  const excess = roundToCents((enteredAmountOf(values.amount) ?? 0) - sharedOutAmount(values.treatmentAmountsById));
  return isExcessKept(values) && excess > ROUNDING_TOLERANCE ? { amount: excess, currency: values.currency } : null;
};

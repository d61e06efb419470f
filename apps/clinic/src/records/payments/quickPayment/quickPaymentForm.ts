import { roundToCents } from '@quorvelane/domain/currencies';
import { isBlank } from '#/components/forms/validators';
import { type AmountValue, readAmount } from '#/utils/evaluateExpression';
import type { AmountText } from '../excessQuestion';
import type { PaymentItem } from '../paymentItem';
import { ROUNDING_TOLERANCE } from './distributeQuickPayment';
import type { PayableRow } from './quickPaymentItems';
import type { CreditDeposit } from './submitQuickPayment';

/** The things that can be paid for, loaded page by page. */
export type Payables = {
  items: readonly PayableRow[];
  loadMore: () => unknown;
  loadingState: 'loading' | 'idle';
  hasMore: boolean;
  /** Whether the first sync is still running, so that the amounts owed may be wrong. */
  isArriving: boolean;
};

export const NO_PAYABLES: Payables = {
  items: [],
  loadMore: () => {},
  loadingState: 'loading',
  hasMore: false,
  isArriving: false,
};

/** The values of every form in which one amount pays for several things. */
export type PaymentFormValues = {
  organizationId: string;
  amount: AmountValue;
  currency: string;
  wallet_key?: string | null;
  notes?: string | null;
  paid_at?: string | null;
  treatments: Payables;
  showOnlySelectedCurrency?: boolean;
  /** How the amount is distributed. */
  treatmentAmountsById: readonly PaymentItem[];
  /** True while the distribution isn't final: rates or further payables are still being loaded. */
  isSharingOut?: boolean;
};

export type QuickPaymentValues = PaymentFormValues & {
  patient_profile_id: string;
  addExcessToBalance?: boolean;
  /** Whether the patient owes nothing: then the whole amount becomes credit, and nobody is asked. */
  isNothingOwed?: boolean;
};

const isExcessKept = ({ addExcessToBalance, isNothingOwed }: QuickPaymentValues) =>
  addExcessToBalance || isNothingOwed || false;

export const sharedOutAmount = (items: readonly PaymentItem[]) =>
  roundToCents(items.reduce((sum, { enteredAmount, amount }) => sum + (enteredAmount ?? amount), 0));

const STILL_ARRIVING = 'نُحضّر بيانات الدفعات من السحابة. يمكن الحفظ حين تكتمل.';

type Refusals = {
  nothingChosen: string;
  tooMuch: string;
  /** Writes the largest amount that can be paid into the error; absent where the excess may become credit. */
  amountText?: AmountText;
};

/** The errors of an amount and its distribution. */
export const validatePayment = (
  { amount: typed, currency, treatmentAmountsById: items, isSharingOut, treatments }: PaymentFormValues,
  { nothingChosen, tooMuch, amountText }: Refusals,
): Record<string, string> => {
  const errors: Record<string, string> = {};
  const amount = readAmount(typed);
  if (isBlank(typed)) errors.amount = 'يجب إدخال المبلغ';
  else if (amount === null || amount <= 0) errors.amount = 'يجب إدخال مبلغ أكبر من صفر';
  // The first sync may take long. Saving is refused meanwhile, so that no payment is saved whose distribution the user
  // has never seen.
  if (isSharingOut && treatments.isArriving) errors.amount ??= STILL_ARRIVING;
  // The distribution is validated once it is final.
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
  // Without a patient there are no payables yet, so their errors would only confuse.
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

/** The part of the amount that becomes the patient's credit. */
export const creditDepositOf = (values: QuickPaymentValues): CreditDeposit | null => {
  const excess = roundToCents((readAmount(values.amount) ?? 0) - sharedOutAmount(values.treatmentAmountsById));
  return isExcessKept(values) && excess > ROUNDING_TOLERANCE ? { amount: excess, currency: values.currency } : null;
};

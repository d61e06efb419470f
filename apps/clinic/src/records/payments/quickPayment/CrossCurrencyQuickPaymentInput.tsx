/*
 * Lets one amount pay for several treatments, which may be priced in different currencies, and
 * shows how it is spread over them. `useQuickPaymentPlan` works out the distribution, and the
 * rows, the totals, the excess row and the closing sentence are all drawn from that one plan.
 * Ticking a row goes back through the hook's `toggle`, while the choice to keep an excess as
 * credit lives in the form, where `ExcessRow` writes it and `Outcome` reads it. The same input
 * serves payments by patients and payouts, which differ in texts, colours and signs.
 */
import { roundToCents } from '@quorvelane/domain/currencies';
import { hasPositiveAmount } from '@quorvelane/domain/transactionKinds';
import type { ReactNode, Ref } from 'react';
import { useForm } from 'react-final-form';
import { type TextInput, View } from 'react-native';
import { Checkbox } from '#/components/Checkbox';
import { FieldMessage } from '#/components/Field';
import { AmountCurrencyField } from '#/components/forms/fieldKit/AmountCurrencyField';
import { useFieldErrors } from '#/components/forms/fieldKit/useFieldErrors';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { LegendList } from '#/components/lists/LegendList';
import { useCurrencyOptionsForRecord } from '#/components/money/currencyOptions';
import { StyledCurrency } from '#/components/money/StyledCurrency';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useWalletPickerWallets } from '#/records/money/wallets/useWalletPickerWallets';
import { sayCount } from '#/utils/sayCount';
import { CrossCurrencyTreatmentRow } from '../CrossCurrencyTreatmentRow';
import { PaymentDateSummary } from './PaymentDateSummary';
import { QuickPaymentDateAndNote } from './QuickPaymentDateAndNote';
import { QuickPaymentSections } from './QuickPaymentSections';
import type { PaymentFormValues, QuickPaymentValues } from './quickPaymentForm';
import type { PayableRow, PlannedRow, QuickPaymentPlan } from './quickPaymentItems';
import { type QuickPaymentVariant, quickPaymentTexts } from './quickPaymentTexts';
import { useQuickPaymentPlan } from './useQuickPaymentPlan';

type Props = {
  ref?: Ref<TextInput>;
  variant?: QuickPaymentVariant;
  /** The treatment that is paid off before all others. */
  preselectTreatmentId?: string | null;
  /** Whether the member may record a payment for a row. Rows that they may not pay show `refusal`. */
  canPay: (row: PayableRow) => boolean;
  refusal: string;
  /** Whether the excess may become the payer's credit. */
  canKeepExcess?: boolean;
  /**
   * What the payee's account has left to pay, by currency. It may be less than the sum of the rows, because
   * overpayments for other things are deducted, and negative. Empty until it is known.
   */
  leftInAccount?: readonly LeftInCurrency[];
  /** The field in which the payer is chosen, if there is one. */
  beforeAmount?: ReactNode;
  /** Shown instead of the list while there is nothing to pay. */
  emptyState: ReactNode;
};

/**
 * Balances within a cent of zero count as settled, so that rounding leftovers are not shown as a
 * debt or an overpayment.
 */
const CENT = 0.01;

/**
 * One amount that pays for several things. It needs a form that holds `PaymentFormValues`, whose `treatments` are what
 * can be paid.
 */
export function CrossCurrencyQuickPaymentInput({
  ref,
  variant = 'patient',
  preselectTreatmentId,
  canPay,
  refusal,
  canKeepExcess = false,
  leftInAccount,
  beforeAmount,
  emptyState,
}: Props) {
  const texts = quickPaymentTexts[variant];
  // Every variant other than `patient` is money going out.
  const isPayout = variant !== 'patient';
  const { plan, amount, currency, rates, isLoading, hasMore, loadMore, toggle } = useQuickPaymentPlan({
    canPay,
    preselectedId: preselectTreatmentId,
  });
  const wallets = useWalletPickerWallets(useFormValue<string>('wallet_key'));
  // This error belongs to the distribution as a whole and not to one input, so it is shown under
  // the list.
  const error = useFieldErrors().treatmentAmountsById;
  // Decided once for both the excess row and the outcome, so the sentence never speaks of credit
  // that isn't offered above it. While the plan is waiting, the excess is not final.
  const isExcessOffered = canKeepExcess && plan.excess > 0 && !plan.isWaiting;

  // Created anew on each render and also given to the list as `extraData`, so that visible rows
  // are redrawn when the currency or a rate changes although the row data may be the same.
  const drawRow = ({ item, index }: { item: PlannedRow; index: number }) => {
    const { row, currency: own, refusal: reason } = item;
    // Falls back to the treatment's own price where the row has no progress figures. With a price
    // of 500 and 120 remaining, the paid part below becomes 500 - 120 = 380.
    const total = Number(row.progress_total ?? row.amount ?? 0);
    // Looked up by the treatment's currency. The conversion is left out if that is the currency of
    // the payment, if there is no rate state, or if the row gets nothing. A row that is blocked
    // for its rate still shows it, so that the rate can be seen there.
    const rateState = rates[own];
    return (
      <CrossCurrencyTreatmentRow
        treatmentId={row.id}
        treatmentName={row.treatment_type_name ?? null}
        subtitle={row.subtitle}
        notes={row.notes}
        toothIdsArray={row.tooth_ids_array}
        treatmentCurrency={own}
        allocatedInTreatmentCurrency={item.share}
        total={total}
        paidSoFar={Number(row.progress_paid ?? total - Number(row.remaining_amount ?? 0))}
        isChecked={item.isTicked}
        isDisabled={reason !== undefined}
        disabledReason={reason === 'right' ? refusal : null}
        isIndeterminate={item.isPartlyPaid}
        onToggle={(isTicked) => toggle(row.id, isTicked)}
        conversion={
          own === currency || !rateState || (item.share === 0 && reason !== 'rate')
            ? null
            : { fundingCurrency: currency, fundingAmount: item.enteredShare, rateState }
        }
        tone={isPayout ? 'payout' : 'payment'}
        variant={index % 2 === 0 ? 'even' : 'odd'}
      />
    );
  };

  // `useCurrencyOptionsForRecord` is a hook called within this JSX, so no early return may be
  // added above. The excess row continues the stripes of the list: after three rows, with indexes
  // 0 to 2, it takes index 3 and is odd.
  return (
    <QuickPaymentSections
      head={
        <>
          {beforeAmount}
          <AmountCurrencyField<PaymentFormValues>
            ref={ref}
            label="المبلغ"
            amountName="amount"
            currencyName="currency"
            currencyOptions={useCurrencyOptionsForRecord()}
            wallet={wallets && { ...wallets, name: 'wallet_key' }}
            testID="quick-payment-amount"
          />
        </>
      }
      details={<QuickPaymentDateAndNote />}
      detailsSummary={<PaymentDateSummary />}
      payablesTitle={texts.title}
      payablesSummary={
        // Until all pages have loaded, the rows don't add up to the total; the account's balance is complete.
        (leftInAccount || !hasMore) && <TotalLeft label={texts.left} plan={plan} leftInAccount={leftInAccount} />
      }
      payables={
        <>
          <LegendList
            data={plan.rows}
            extraData={drawRow}
            keyExtractor={({ row }) => row.id}
            renderItem={drawRow}
            estimatedItemSize={76}
            style={{ flex: 1 }}
            onEndReached={() => void loadMore()}
            keyboardShouldPersistTaps="handled"
            ListEmptyComponent={isLoading ? null : <View className="items-center px-6 py-8">{emptyState}</View>}
            ListFooterComponent={
              isExcessOffered ? <ExcessRow plan={plan} currency={currency} isOdd={plan.rows.length % 2 === 1} /> : null
            }
          />
          {error && <FieldMessage error={error} className="mt-1 px-4" />}
        </>
      }
      payablesResult={
        <Outcome
          plan={plan}
          amount={amount}
          currency={currency}
          counted={texts.counted}
          isExcessKept={isExcessOffered}
          isPayout={isPayout}
        />
      }
    />
  );
}

export type LeftInCurrency = { currency: string; left: number };
type TotalLeftProps = { label: string; plan: QuickPaymentPlan; leftInAccount?: readonly LeftInCurrency[] };

/** By how much the shares are more than the account has left. An amount that is more than all rows can't be saved. */
const beyondAccount = ({ items, excess }: QuickPaymentPlan, leftInAccount: readonly LeftInCurrency[]) =>
  (excess > 0 ? [] : leftInAccount)
    .map(({ currency, left }) => {
      // The sum starts at minus what is left, so just the part beyond it remains: with 80 left and
      // shares of 50 and 60, -80 + 50 + 60 = 30. A negative balance counts as 0, because otherwise
      // the earlier overpayment would be added to this one.
      const shares = items.filter((item) => item.currency === currency);
      return { currency, beyond: shares.reduce((sum, { amount }) => sum + amount, -Math.max(0, left)) };
    })
    .filter(({ beyond }) => hasPositiveAmount(beyond));

/** What is left to pay: one figure for each currency, and last what was paid too much. */
function TotalLeft({ label, plan, leftInAccount }: TotalLeftProps) {
  // Sums the remaining amounts of the loaded rows by currency. Even if the account's balances are
  // given, the keys are needed to know which currencies have rows.
  const totals = new Map<string, number>();
  for (const { currency, row } of plan.rows) {
    totals.set(currency, (totals.get(currency) ?? 0) + Number(row.remaining_amount ?? 0));
  }
  // The account's balances replace the sums of the rows when they are given. A balance of about
  // zero stays if its currency has rows and is dropped otherwise. The sort moves overpaid
  // currencies to the end and keeps the order among the others, so USD -30 and EUR 120 are shown
  // as EUR 120, then USD 30 as overpaid.
  const amounts = (leftInAccount ?? [...totals].map(([currency, left]) => ({ currency, left })))
    .filter(({ currency, left }) => totals.has(currency) || Math.abs(left) > CENT)
    .map(({ currency, left }) => ({ currency, left, isOverpaid: left < -CENT }))
    .sort((one, other) => Number(one.isOverpaid) - Number(other.isOverpaid));
  // An empty array of balances also ends here, unlike an undefined one, which falls back to the
  // rows.
  if (amounts.length === 0) return null;
  // Overpaid figures are shown without their minus sign, because the words after them already say
  // it. Below come the currencies in which this payment exceeds the balance.
  return (
    <View className="shrink">
      <Text className="text-sm text-typography-500" testID="quick-payment-left">
        {label}
        {amounts.map(({ currency, left, isOverpaid }, index) => (
          <Text key={currency} className="text-sm text-typography-500">
            {index > 0 ? '، ' : ' '}
            <StyledCurrency
              amount={roundToCents(Math.abs(left))}
              currency={currency}
              variant={isOverpaid ? 'warning' : 'neutral'}
              bold
            />
            {isOverpaid && ' مدفوعة زيادة'}
          </Text>
        ))}
      </Text>
      {beyondAccount(plan, leftInAccount ?? []).map(({ currency, beyond }) => (
        <Text key={currency} role="status" className="text-warning-700 text-xs" testID="quick-payment-beyond">
          {'الدفعة أكثر من المتبقّي بـ '}
          <StyledCurrency amount={roundToCents(beyond)} currency={currency} size="xs" variant="warning" bold />
        </Text>
      ))}
    </View>
  );
}

/**
 * `isOdd` gives the row the background that follows the last row of the list.
 */
type ExcessProps = { plan: QuickPaymentPlan; currency: string; isOdd: boolean };

/**
 * The last row: the excess, and a checkbox that turns it into credit. If the patient owes nothing, it always becomes
 * credit.
 */
function ExcessRow({ plan, currency, isOdd }: ExcessProps) {
  const form = useForm<QuickPaymentValues>();
  const isChecked = Boolean(useFormValue<boolean>('addExcessToBalance'));
  // Without any items the whole amount goes to credit, so the label speaks of the amount and not
  // of an excess.
  const label = plan.items.length > 0 ? 'إضافة الزيادة إلى رصيد المريض' : 'إضافة المبلغ إلى رصيد المريض';
  // Built once, because both the fixed row and the one with the checkbox show it.
  const amount = (
    <StyledCurrency amount={plan.excess} currency={currency} variant="credit" signDisplay="exceptZero" bold />
  );
  const className = isOdd ? 'bg-background-50 px-4' : 'px-4';
  // This hook sits in a condition but still runs on every render, since nothing above returns
  // early. Keep it that way when adding branches.
  if (useFormValue<boolean>('isNothingOwed')) {
    return (
      <View className={`${className} min-h-14 flex-row items-center gap-3`} testID="quick-payment-credit">
        <Text className="flex-1 text-sm">يُضاف المبلغ إلى رصيد المريض</Text>
        {amount}
      </View>
    );
  }
  return (
    <View className={className}>
      <Checkbox
        label={label}
        isChecked={isChecked}
        onChange={(isTicked) => form.change('addExcessToBalance', isTicked)}
        testID="quick-payment-excess"
        className="min-h-14 gap-3"
      >
        <Text className="flex-1 text-sm">{label}</Text>
        {amount}
      </Checkbox>
    </View>
  );
}

type OutcomeProps = {
  plan: QuickPaymentPlan;
  amount: number | null;
  currency: string;
  /**
   * Typed after the `patient` texts, so the counted words of the other variants must have a
   * compatible shape.
   */
  counted: (typeof quickPaymentTexts)['patient']['counted'];
  isExcessKept: boolean;
  isPayout: boolean;
};

/** Says how the amount is distributed. */
function Outcome({ plan, amount, currency, counted, isExcessKept, isPayout }: OutcomeProps) {
  const { numberFormatter } = useLocale();
  const isTicked = Boolean(useFormValue<boolean>('addExcessToBalance'));
  const isNothingOwed = Boolean(useFormValue<boolean>('isNothingOwed'));
  // The tick may remain in the form after the excess is gone or no longer offered, so it counts
  // just while the excess can be kept.
  const isKept = (isTicked || isNothingOwed) && isExcessKept;
  // Shows nothing for an empty, zero or negative amount, or while the plan is waiting. The hooks
  // stand above this return so that they run on every render.
  if (!amount || amount < 0 || plan.isWaiting) return null;
  const { items, excess } = plan;
  const count = sayCount(items.length, counted, numberFormatter.format);
  // An excess that doesn't become credit is a problem to point out, not part of the distribution.
  const isOver = excess > 0 && !isKept;
  // The order matters: once `isOver` is ruled out, any excess left is one that becomes credit. If
  // 100 is entered and 80 is distributed, the sentence names the items and the credit if the 20
  // are kept, and otherwise just says that it is too much.
  const says = () => {
    if (isOver) return 'زيادة عن المستحقّ';
    if (items.length === 0) return 'يُضاف المبلغ كاملًا إلى رصيد المريض';
    return excess > 0 ? `وُزّع المبلغ على ${count} ورصيد المريض` : `وُزّع المبلغ كاملًا على ${count}`;
  };
  // The figure follows the sentence: in that example 20 as a warning, or the full 100 if the
  // excess is kept. Payments from patients get a plus sign, payouts don't.
  return (
    <View className="min-h-10 shrink-0 flex-row items-center justify-between gap-3 border-outline-200 border-t px-4 py-2">
      <Text role="status" className="shrink text-sm text-typography-700">
        {says()}
      </Text>
      <StyledCurrency
        amount={isOver ? excess : amount}
        currency={currency}
        variant={isOver ? 'warning' : isPayout ? 'neutral' : 'positive'}
        signDisplay={isOver || isPayout ? 'auto' : 'exceptZero'}
        bold
      />
    </View>
  );
}

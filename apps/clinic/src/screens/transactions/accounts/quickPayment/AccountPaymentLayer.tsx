/*
 * Shows the form that pays one amount to a lab or a member and divides it among the items owed to
 * them. The layer holds the initial values, validation and saving, while the body inside it reads
 * the payable rows and writes them into the form's `treatments`, so that validation receives them
 * with the other values. Currency links the two: what is left in the account may preselect one,
 * and a change of currency makes the body read the rows anew.
 */
import { isLegacySyrianPound } from '@quorvelane/domain/currencies';
import { normalizeStoredCurrency } from '@quorvelane/domain/syrianPounds';
import { hasPositiveAmount } from '@quorvelane/domain/transactionKinds';
import { type RefObject, useLayoutEffect, useMemo, useRef } from 'react';
import { useForm } from 'react-final-form';
import type { TextInput } from 'react-native';
import { FormLayer } from '#/components/forms/fieldKit/FormLayer';
import { fillIn } from '#/components/forms/fieldKit/fillIn';
import { useDerivedValue } from '#/components/forms/fieldKit/useDerivedValue';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { isBlank } from '#/components/forms/validators';
import type { FocusRef } from '#/components/layers/Modal.types';
import { useAmountText } from '#/components/money/useAmountText';
import { useLiveQuery } from '#/library/data/liveQueries';
import { useDatabaseList } from '#/library/lists/paging/useDatabaseList';
import { useShortDate } from '#/library/locale/useShortDate';
import type { AmountText } from '#/records/payments/excessQuestion';
import {
  CrossCurrencyQuickPaymentInput,
  type LeftInCurrency,
} from '#/records/payments/quickPayment/CrossCurrencyQuickPaymentInput';
import { NothingOwed } from '#/records/payments/quickPayment/NothingOwed';
import { PaymentFooter } from '#/records/payments/quickPayment/PaymentFooter';
import type { CurrencyFilterOptions } from '#/records/payments/quickPayment/quickPaymentCurrencyFilter';
import { NO_PAYABLES, type Payables, type PaymentFormValues } from '#/records/payments/quickPayment/quickPaymentForm';
import type { QuickPaymentVariant } from '#/records/payments/quickPayment/quickPaymentTexts';
import { useAreBillsArriving } from '#/records/treatments/list/useTreatmentViewer';
import { payableRowSubtitle } from './payableRowSubtitle';
import { type SaveAccountPaymentOptions, useSaveAccountPayment } from './useSaveAccountPayment';

/** The props that the payment forms of labs and members share. */
export type AccountPaymentProps = {
  /** The name of whoever is paid. */
  about?: string;
  organizationId: string;
  defaultCurrency: string;
  /** Is paid off before all others. The payment begins in its currency. */
  preselect?: { id: string; currency: string };
  isOpen: boolean;
  onClose: () => void;
  finalFocusRef?: FocusRef;
};

/** Whose account it is. */
type Account = { kind: 'lab' | 'member'; id: string };

/**
 * `validate` is left out of the saving options and declared again, because the one given here also
 * takes `amountText`, which the layer supplies.
 */
type Props = AccountPaymentProps &
  Omit<SaveAccountPaymentOptions, keyof AccountPaymentProps | 'validate'> & {
    account: Account;
    validate: (values: PaymentFormValues, amountText: AmountText) => Record<string, string>;
  };

/**
 * One shared array, so that the input gets the same prop on each render until the balance has been
 * read.
 */
const NOTHING_KNOWN: readonly LeftInCurrency[] = [];

/**
 * Also serves as the layer's test ID and as the name of the list of payables.
 */
const variants: Record<Account['kind'], QuickPaymentVariant> = { lab: 'lab-payment', member: 'member-payout' };

/**
 * The footer and the empty state both build their currency filter from this, so they agree on
 * whose account it is.
 */
const filterOf = (account: Account): CurrencyFilterOptions => ({ target: account, defaultValue: true });

/** Pays one amount to a lab or a member, divided among the items for which they are owed money. */
export function AccountPaymentLayer({
  account,
  organizationId,
  defaultCurrency,
  preselect,
  source,
  validate: judge,
  submit,
  onPaid,
  onFailure,
  ...layer
}: Props) {
  // Read without being taken out of `layer`: closing by hand and closing after a save need the
  // same callback.
  const { onClose } = layer;
  const variant = variants[account.kind];
  const currency = preselect?.currency || defaultCurrency;
  // React Final Form compares initial values shallowly, so a fresh empty array on every render
  // would count as a change and reinitialize the form. When the clinic or the currency does
  // change, `keepDirtyOnReinitialize` keeps what was already entered.
  const initialValues = useMemo<PaymentFormValues>(
    () => ({ organizationId, amount: '', currency, notes: '', treatmentAmountsById: [], treatments: NO_PAYABLES }),
    [organizationId, currency],
  );
  const amountText = useAmountText();
  // Binds the amount formatter, since both the form and the saving hook call `validate` with the
  // values alone.
  const validate = (values: PaymentFormValues) => judge(values, amountText);
  const amountField = useRef<TextInput>(null);
  return (
    <FormLayer
      {...layer}
      title="تسديد دفعة"
      size="xl"
      useScrollView={false}
      testID={variant}
      initialFocusRef={amountField}
      wrapperProps={{
        initialValues,
        keepDirtyOnReinitialize: true,
        validate: (values) => validate(values as PaymentFormValues),
        onSubmit: useSaveAccountPayment({ organizationId, source, validate, submit, onPaid, onFailure, onClose }),
      }}
      footer={<PaymentFooter variant={variant} {...filterOf(account)} />}
    >
      <AccountPaymentBody
        variant={variant}
        account={account}
        source={source}
        preselectedId={preselect?.id}
        amountRef={amountField}
      />
    </FormLayer>
  );
}

/**
 * Preselects a currency in which money is owed, until a currency or an amount is entered. What is owed is remembered
 * from the last time, before the last payment, and read anew only after that.
 */
const useOwedCurrency = (leftInAccount: readonly LeftInCurrency[] | undefined) => {
  const form = useForm<PaymentFormValues>();
  // The currency that was last set without the user. A different one in the form counts as the
  // user's choice.
  const preselected = useRef(form.getState().values.currency);
  // A layout effect, so that a balance that is already known sets the currency before the first
  // paint.
  useLayoutEffect(() => {
    const { values, initialValues } = form.getState();
    // If the form opened in USD and was switched here to EUR, both sides are EUR and a later
    // balance may still switch it. Once the user picks TRY or types an amount, it stays as it is.
    const isChosen = values.currency !== preselected.current || !isBlank(values.amount);
    if (isChosen || !leftInAccount) return;
    const owed = leftInAccount.filter(({ left }) => hasPositiveAmount(left)).map(({ currency }) => currency);
    // What is still owed in old Syrian pounds is paid in new ones.
    const first = owed.find((currency) => !isLegacySyrianPound(currency)) ?? owed[0];
    // The form's initial currency wins if money is owed in it or nothing is owed at all. With USD
    // as usual, debts in EUR and TRY give EUR, the first of them, while debts in EUR and USD leave
    // USD.
    const usual = initialValues?.currency ?? '';
    const currency = !first || owed.includes(usual) ? usual : normalizeStoredCurrency(first);
    // Must be updated along with the form: otherwise the next run would take the currency filled
    // in here for the user's choice and stop following the balance.
    preselected.current = currency;
    if (currency !== values.currency) fillIn(form, { currency });
  }, [form, leftInAccount]);
};

type BodyProps = Pick<Props, 'account' | 'source'> & {
  variant: QuickPaymentVariant;
  preselectedId: string | undefined;
  amountRef: RefObject<TextInput | null>;
};

/**
 * A component of its own because its hooks read the form's state, which exists only inside
 * `FormLayer`.
 */
function AccountPaymentBody({ variant, account, source, preselectedId, amountRef }: BodyProps) {
  const shortDate = useShortDate();
  const currency = useFormValue<string>('currency') ?? '';
  // The key names what the rows depend on, so a source whose query uses anything beside the
  // currency and the preselected item must put it into `source.key`.
  const {
    items: rows,
    loadMore,
    loadingState,
    hasMore,
    error,
    reload,
  } = useDatabaseList({
    name: variant,
    key: [variant, account.id, currency, preselectedId, ...source.key],
    skipCount: true,
    buildQuery: source.createBuildQuery({ currency, preselectedId }),
    getTextValueWithExtraPropsForItem: ({ treatment_type_name }) => ({ textValue: treatment_type_name ?? '' }),
  });
  const isArriving = useAreBillsArriving();
  // Keeps its identity until one of its parts changes, since the whole object is written into the
  // form below.
  const payables = useMemo<Payables>(() => {
    const items = rows.map((row) => ({ ...row, subtitle: payableRowSubtitle(row, shortDate) }));
    return { items, loadMore, loadingState, hasMore, isArriving };
  }, [rows, shortDate, loadMore, loadingState, hasMore, isArriving]);
  useDerivedValue('treatments', payables);
  const { data: leftInAccount } = useLiveQuery(source.buildLeftQuery, 'account-payment:left');
  // A preselected item has already settled the currency. Without a balance the hook returns early
  // and leaves it alone.
  useOwedCurrency(preselectedId ? undefined : leftInAccount);
  return (
    <CrossCurrencyQuickPaymentInput
      ref={amountRef}
      variant={variant}
      preselectTreatmentId={preselectedId}
      canPay={source.canPay}
      refusal={source.refusal}
      leftInAccount={leftInAccount ?? NOTHING_KNOWN}
      emptyState={<NothingOwed variant={variant} filter={filterOf(account)} error={error} onRetry={reload} />}
    />
  );
}

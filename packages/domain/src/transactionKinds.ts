import { roundToCents } from './currencies.ts';
import type { Enum } from './enums.ts';

export type TransactionKind = Enum<'transaction_kind'>;
type Kinds = readonly TransactionKind[];

// Who paid whom follows from a row's kind, and so does its sign: amounts are never stored negative.

/** What pays for a treatment. */
export const PATIENT_PAYMENT_KINDS: Kinds = ['paid_by_patient_to_organization', 'patient_credit_applied_to_treatment'];
export const TREATMENT_PAYMENT_KINDS = PATIENT_PAYMENT_KINDS;
export const ORG_EXPENSE_KINDS: Kinds = ['paid_by_organization_as_expense'];
export const PATIENT_CREDIT_DEPOSIT_KINDS: Kinds = ['paid_by_patient_as_credit'];
export const PATIENT_CREDIT_WITHDRAWAL_KINDS: Kinds = ['patient_credit_applied_to_treatment'];
export const MEMBER_PAYMENT_KINDS: Kinds = ['paid_by_organization_to_organization_member'];
/**
 * Counted in the currency of the treatment's price, whichever was handed over. Payments to labs aren't among them:
 * those count in the currency of the lab's work.
 */
export const PRICE_CURRENCY_KINDS: Kinds = [...PATIENT_PAYMENT_KINDS, ...MEMBER_PAYMENT_KINDS];
export const BALANCE_SURPLUS_KINDS: Kinds = ['added_to_organization_capital'];
export const BALANCE_SHORTFALL_KINDS: Kinds = ['deducted_from_organization_capital'];
export const BALANCE_ADJUSTMENT_KINDS: Kinds = [...BALANCE_SURPLUS_KINDS, ...BALANCE_SHORTFALL_KINDS];
export const WALLET_TRANSFER_OUT_KINDS: Kinds = ['transferred_out_of_wallet'];
export const WALLET_TRANSFER_IN_KINDS: Kinds = ['transferred_into_wallet'];
export const WALLET_TRANSFER_KINDS: Kinds = [...WALLET_TRANSFER_OUT_KINDS, ...WALLET_TRANSFER_IN_KINDS];
/** They move wallet balances, but are neither income nor expense. */
export const NON_PNL_WALLET_KINDS: Kinds = [...BALANCE_ADJUSTMENT_KINDS, ...WALLET_TRANSFER_KINDS];
export const ALL_KNOWN_TRANSACTION_KINDS: Kinds = [
  ...PATIENT_PAYMENT_KINDS,
  ...ORG_EXPENSE_KINDS,
  ...MEMBER_PAYMENT_KINDS,
  ...PATIENT_CREDIT_DEPOSIT_KINDS,
  ...BALANCE_ADJUSTMENT_KINDS,
  ...WALLET_TRANSFER_KINDS,
];
export const NEGATIVE_AMOUNT_KINDS: Kinds = [
  ...ORG_EXPENSE_KINDS,
  ...MEMBER_PAYMENT_KINDS,
  ...BALANCE_SHORTFALL_KINDS,
  ...WALLET_TRANSFER_OUT_KINDS,
];
/** Counted in their wallet in the currency that was handed over. */
export const RECEIVED_CURRENCY_KINDS: Kinds = [
  'paid_by_patient_to_organization',
  'paid_by_patient_as_credit',
  'patient_credit_applied_to_treatment',
  'paid_by_organization_to_organization_member',
  'paid_by_organization_as_expense',
];

export const isOfKind = (kinds: Kinds, kind: unknown) => (kinds as readonly unknown[]).includes(kind);

export const isKnownTransactionKind = (kind: string | null | undefined): kind is TransactionKind =>
  isOfKind(ALL_KNOWN_TRANSACTION_KINDS, kind);

type Held<Currency> = { kind?: string | null; currency: Currency; preferred_display_currency?: string | null };

/** The currency in which a wallet holds a row's money. */
export const walletCurrencyOf = <Currency extends string | null>({
  kind,
  currency,
  preferred_display_currency,
}: Held<Currency>): string | Currency =>
  (isOfKind(RECEIVED_CURRENCY_KINDS, kind) && preferred_display_currency) || currency;

/** The least that counts as an amount: anything less is shown as 0.00. */
export const LEAST_AMOUNT = 0.005;
export const hasPositiveAmount = (amount: number) => roundToCents(amount) > 0;

/** The currencies in which something is left, with what is left. */
export const getPositiveBalanceEntries = (balances: Readonly<Record<string, number>>): [string, number][] =>
  Object.entries(balances)
    .map(([currency, amount]): [string, number] => [currency, roundToCents(amount)])
    .filter(([, amount]) => amount > 0);

export const hasPositiveBalance = (balances: Readonly<Record<string, number>>) =>
  getPositiveBalanceEntries(balances).length > 0;

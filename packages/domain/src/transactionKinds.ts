import { roundToCents } from './currencies.ts';
import type { Enum } from './enums.ts';

export type TransactionKind = Enum<'transaction_kind'>;
type Kinds = readonly TransactionKind[];

export type KindOfMoney = {
  /** What the amount does to sums and wallets. It is never stored negative. */
  sign: 1 | -1;
  /**
   * - `income`: it pays for a treatment;
   * - `deposit`: a patient leaves it with the clinic, and it becomes income once it pays for a treatment;
   * - `expense`: the clinic spends it, also on labs;
   * - `payout`: the clinic pays it to a member of its team;
   * - `correction`: somebody has counted a wallet, and found more or less in it;
   * - `transfer`: one of the two rows by which it moves to another wallet.
   */
  countsAs: 'income' | 'deposit' | 'expense' | 'payout' | 'correction' | 'transfer';
  whose: 'patient' | 'member' | 'clinic';
  /**
   * The currency in which it counts:
   * - `price`: that of the treatment's price, whichever was handed over;
   * - `worth`: that of what it pays for, such as a lab's work, or of the patient's credit, whichever was handed over;
   * - `wallet`: that of its wallet, since nothing else is handed over.
   */
  countsIn: 'price' | 'worth' | 'wallet';
  /** What the amount does to the patient's credit. */
  credit?: 1 | -1;
};

/**
 * What the application and the server know of each kind of money: lists, sums and rights follow from it. What only
 * screens know, such as a kind's form, stands there in a record over all kinds, so that the types ask for a new one.
 */
const KINDS: Readonly<Record<TransactionKind, KindOfMoney>> = {
  paid_by_patient_to_organization: { sign: 1, countsAs: 'income', whose: 'patient', countsIn: 'price' },
  patient_credit_applied_to_treatment: { sign: 1, countsAs: 'income', whose: 'patient', countsIn: 'price', credit: -1 },
  paid_by_organization_as_expense: { sign: -1, countsAs: 'expense', whose: 'clinic', countsIn: 'worth' },
  paid_by_organization_to_organization_member: { sign: -1, countsAs: 'payout', whose: 'member', countsIn: 'price' },
  paid_by_patient_as_credit: { sign: 1, countsAs: 'deposit', whose: 'patient', countsIn: 'worth', credit: 1 },
  added_to_organization_capital: { sign: 1, countsAs: 'correction', whose: 'clinic', countsIn: 'wallet' },
  deducted_from_organization_capital: { sign: -1, countsAs: 'correction', whose: 'clinic', countsIn: 'wallet' },
  transferred_out_of_wallet: { sign: -1, countsAs: 'transfer', whose: 'clinic', countsIn: 'wallet' },
  transferred_into_wallet: { sign: 1, countsAs: 'transfer', whose: 'clinic', countsIn: 'wallet' },
};

export const ALL_KNOWN_TRANSACTION_KINDS = Object.keys(KINDS) as Kinds;

/** The kinds of which all this is true. */
export const kindsWith = (wanted: Partial<KindOfMoney>): Kinds =>
  ALL_KNOWN_TRANSACTION_KINDS.filter((kind) =>
    (Object.keys(wanted) as (keyof KindOfMoney)[]).every((trait) => KINDS[kind][trait] === wanted[trait]),
  );

/** What pays for a treatment. */
export const PATIENT_PAYMENT_KINDS = kindsWith({ countsAs: 'income' });
export const TREATMENT_PAYMENT_KINDS = PATIENT_PAYMENT_KINDS;
/** What a patient hands over for a treatment. What is paid from their credit was handed over before. */
export const HANDED_OVER_KINDS = kindsWith({ countsAs: 'income', credit: undefined });
export const ORG_EXPENSE_KINDS = kindsWith({ countsAs: 'expense' });
export const MEMBER_PAYMENT_KINDS = kindsWith({ countsAs: 'payout' });
export const PATIENT_CREDIT_DEPOSIT_KINDS = kindsWith({ credit: 1 });
export const PATIENT_CREDIT_WITHDRAWAL_KINDS = kindsWith({ credit: -1 });
export const BALANCE_SURPLUS_KINDS = kindsWith({ countsAs: 'correction', sign: 1 });
export const BALANCE_SHORTFALL_KINDS = kindsWith({ countsAs: 'correction', sign: -1 });
export const BALANCE_ADJUSTMENT_KINDS = kindsWith({ countsAs: 'correction' });
export const WALLET_TRANSFER_OUT_KINDS = kindsWith({ countsAs: 'transfer', sign: -1 });
export const WALLET_TRANSFER_IN_KINDS = kindsWith({ countsAs: 'transfer', sign: 1 });
export const WALLET_TRANSFER_KINDS = kindsWith({ countsAs: 'transfer' });
/** They move wallet balances, but are neither income nor expense. */
export const NON_PNL_WALLET_KINDS = [...BALANCE_ADJUSTMENT_KINDS, ...WALLET_TRANSFER_KINDS];
export const NEGATIVE_AMOUNT_KINDS = kindsWith({ sign: -1 });
/** Counted in the currency of the treatment's price, whichever was handed over. */
export const PRICE_CURRENCY_KINDS = kindsWith({ countsIn: 'price' });
/** Counted in their wallet in the currency that was handed over. */
export const RECEIVED_CURRENCY_KINDS = [...PRICE_CURRENCY_KINDS, ...kindsWith({ countsIn: 'worth' })];

export const isOfKind = (kinds: Kinds, kind: unknown) => (kinds as readonly unknown[]).includes(kind);

export const isKnownTransactionKind = (kind: string | null | undefined): kind is TransactionKind =>
  isOfKind(ALL_KNOWN_TRANSACTION_KINDS, kind);

/** Undefined for a kind that only newer versions know. */
export const kindOfMoney = (kind: unknown): KindOfMoney | undefined =>
  isOfKind(ALL_KNOWN_TRANSACTION_KINDS, kind) ? KINDS[kind as TransactionKind] : undefined;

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

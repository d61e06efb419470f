/*
 * Writes an expense of the clinic to `transactions`, either as a new row or as a correction of a
 * stored one. `submitExpenseTransaction` refuses negative amounts and then hands over to
 * `insertExpense` or `editExpense`, depending on `existingId`. Both first settle the currency and
 * only then the wallet, because the wallet depends on it. They differ in what outranks what: a new
 * expense follows its treatment, while a correction may have to keep the stored currency.
 */
import type { ClinicDatabase, StoredRow } from '@quorvelane/domain/tables';
import { isOfKind, ORG_EXPENSE_KINDS, type TransactionKind } from '@quorvelane/domain/transactionKinds';
import type { Kysely } from 'kysely';
import { type EditedColumns, type StoredValues, storedColumns } from '#/library/data/storedColumns';
import { resolveWalletIdForWrite } from '#/records/money/wallets/resolveWalletIdForWrite';
import { walletKindOfId } from '#/records/money/wallets/walletKeys';
import { createId } from '#/utils/createId';
import { NEGATIVE_AMOUNT_ERROR, readAmount } from '#/utils/evaluateExpression';
import { storedText } from '#/utils/storedText';
import { UserFacingError } from '#/utils/UserFacingError';
import { correctSpentMoney, keepsCurrency } from '../correctSpentMoney';
import { readStoredTransaction, resolveSubmitTransactionMode } from '../payment/transactionEdits';

type Db = Kysely<ClinicDatabase>;
type Row = StoredRow<'transactions'>;

/** The columns that the form edits. */
export const EXPENSE_COLUMNS = {
  amount: readAmount,
  currency: storedText,
  treatment_id: storedText,
  expense_category_id: storedText,
  notes: storedText,
  paid_at: storedText,
  due_at: storedText,
} satisfies EditedColumns<'transactions'>;

/**
 * The wallet is kept apart from `EXPENSE_COLUMNS` because its key is not stored as it is: it is
 * resolved to a `wallet_id` first.
 */
export type ExpenseValues = StoredValues<typeof EXPENSE_COLUMNS> & {
  /** Undefined keeps the stored wallet. */
  wallet_key?: string | null;
};

export type ExpenseOptions = {
  /** Missing values are not written; null empties the column. */
  values: ExpenseValues;
  /** The expense to correct; none for a new one. */
  existingId?: string | null;
  /**
   * Used for a new expense if its treatment yields no organization; a correction does not read it.
   */
  organizationId: string;
  /**
   * Written on insert only, so a correction leaves the first author in place.
   */
  createdByMemberId?: string | null;
  /**
   * The last resort, when neither the treatment, the values nor a stored row gives a currency.
   */
  defaultCurrency: string;
};

export type ExpenseResult = { transactionId: string; currency: string; walletKind?: 'custom' | 'default' };

const EXPENSE: TransactionKind = 'paid_by_organization_as_expense';
export const EXPENSE_TREATMENT_GONE_ERROR = 'لا يمكن ربط النفقة بمعالجة غير موجودة أو غير متاحة';

/**
 * An empty string counts as missing, just like null. Throwing here keeps an amount without a
 * currency from being stored.
 */
const orDefault = (currency: string | null | undefined, defaultCurrency: string): string => {
  const resolved = currency || defaultCurrency;
  if (!resolved) throw new Error('submitExpenseTransaction: no currency resolvable and no defaultCurrency');
  return resolved;
};

/**
 * The left join still finds a treatment whose patient has no row here. Its `organization_id` is
 * then null, and `insertExpense` falls back to the caller's.
 */
const readTreatment = async (db: Db, treatmentId: string) => {
  const treatment = await db
    .selectFrom('treatments')
    .leftJoin('patient_profiles', 'patient_profiles.id', 'treatments.patient_profile_id')
    .where('treatments.id', '=', treatmentId)
    .select(['treatments.currency', 'patient_profiles.organization_id'])
    .executeTakeFirst();
  if (!treatment) throw new UserFacingError(EXPENSE_TREATMENT_GONE_ERROR);
  return treatment;
};

const insertExpense = async (
  db: Db,
  { values, organizationId, createdByMemberId = null, defaultCurrency }: ExpenseOptions,
): Promise<ExpenseResult> => {
  const columns = storedColumns(EXPENSE_COLUMNS, values);
  const treatment = columns.treatment_id ? await readTreatment(db, columns.treatment_id) : undefined;
  // The treatment's currency outranks the entered one: 900 entered in USD for a treatment in EUR
  // is stored as 900 EUR.
  const currency = orDefault(treatment?.currency || columns.currency, defaultCurrency);
  const walletKey = values.wallet_key;
  const walletId = (await resolveWalletIdForWrite(db, { walletKey, walletCurrency: currency })) ?? null;
  const id = createId();
  const now = new Date().toISOString();
  // The spread has to come first, so that the resolved `currency` replaces the entered one.
  const row = {
    ...columns,
    wallet_id: walletId,
    currency,
    kind: EXPENSE,
    created_at: now,
    updated_at: now,
    id,
    organization_id: treatment?.organization_id || organizationId,
    created_by_member_id: createdByMemberId,
  };
  await db
    .insertInto('transactions')
    .values(row as Row)
    .execute();
  return { transactionId: id, currency, walletKind: walletKindOfId(walletId) };
};

const editExpense = async (db: Db, { values, existingId, defaultCurrency }: ExpenseOptions): Promise<ExpenseResult> => {
  const id = existingId ?? '';
  const stored = await readStoredTransaction(db, id);
  // Payments of patients share this table, so the kind is checked before anything is written.
  if (!isOfKind(ORG_EXPENSE_KINDS, stored.kind)) {
    throw new Error(
      `submitExpenseTransaction called on a non-expense row (id=${id}, kind=${stored.kind}); refusing to rewrite kind`,
    );
  }
  const columns = storedColumns(EXPENSE_COLUMNS, values);
  // The default applies to undefined alone. Null stays null and takes the treatment off the
  // expense, so no treatment is read for its currency.
  const { treatment_id: treatmentId = stored.treatment_id } = columns;
  const findCurrency = async () => {
    // A lab is paid in the currency of its work, whatever the treatment costs the patient.
    if (stored.lab_work_item_id || keepsCurrency(stored, columns)) return stored.currency;
    const isSameTreatment = treatmentId === stored.treatment_id;
    // A newly chosen treatment must exist, or the error goes on to the caller. If the stored one
    // can't be read, the result is undefined, and the currency comes from the values or the stored
    // row.
    const treatment = treatmentId
      ? await readTreatment(db, treatmentId).catch((error) => {
          // The treatment may be deleted, or not on this device. The expense can still be corrected.
          if (!isSameTreatment) throw error;
        })
      : undefined;
    return treatment?.currency || columns.currency || stored.currency;
  };
  const currency = orDefault(await findCurrency(), defaultCurrency);
  const walletId = await correctSpentMoney(db, stored, { columns, currency, walletKey: values.wallet_key });
  // An undefined wallet id gives no `walletKind`, whereas null is passed on to `walletKindOfId`.
  return { transactionId: id, currency, walletKind: walletId === undefined ? undefined : walletKindOfId(walletId) };
};

/** Records what the clinic spent, or corrects it. */
export const submitExpenseTransaction = async (db: Db, options: ExpenseOptions): Promise<ExpenseResult> => {
  // A missing or null amount counts as zero here and passes, so a correction of the notes alone is
  // not stopped.
  if ((options.values.amount ?? 0) < 0) throw new UserFacingError(NEGATIVE_AMOUNT_ERROR);
  const submit = { insert: insertExpense, update: editExpense }[resolveSubmitTransactionMode(options.existingId)];
  return submit(db, options);
};

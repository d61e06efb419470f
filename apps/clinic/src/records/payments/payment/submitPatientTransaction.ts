/*
 * Writes a patient's payment or a correction of a payment or credit deposit to `transactions`.
 * After checking the sign of the amount and the treatment, it inserts a row if no id is given and
 * edits the stored row otherwise. Both paths first settle the money, meaning the row's columns,
 * the wallet's currency and any amount handed over in another currency, and then find the wallet
 * for that currency. The database transaction opens only after that, and it holds the row and the
 * amount handed over together. An edit also runs its writes inside the check on the patient's
 * credit.
 */
import { type CurrencyRate, convertAmount, roundToCents } from '@quorvelane/domain/currencies';
import type { ClinicDatabase, StoredRow } from '@quorvelane/domain/tables';
import {
  isOfKind,
  PATIENT_CREDIT_DEPOSIT_KINDS,
  PATIENT_CREDIT_WITHDRAWAL_KINDS,
  PATIENT_PAYMENT_KINDS,
  walletCurrencyOf,
} from '@quorvelane/domain/transactionKinds';
import type { Kysely } from 'kysely';
import { type EditedColumns, type StoredValues, storedColumns } from '#/library/data/storedColumns';
import { type EnteredAmount, insertEnteredAmount, replaceEnteredAmount } from '#/records/money/enteredAmounts';
import { assertKeepsPaymentCurrency } from '#/records/money/paymentGroups';
import { getClosestCurrencyRate } from '#/records/money/rates/currencyRates';
import { resolveWalletIdForWrite } from '#/records/money/wallets/resolveWalletIdForWrite';
import { walletKindOfId } from '#/records/money/wallets/walletKeys';
import { createId } from '#/utils/createId';
import { NEGATIVE_AMOUNT_ERROR, readAmount } from '#/utils/evaluateExpression';
import { storedText } from '#/utils/storedText';
import { UserFacingError } from '#/utils/UserFacingError';
import { assertTreatmentsOfPatient } from '../assertTreatmentsOfPatient';
import { createBuildTreatmentCurrencyQuery } from './createBuildTreatmentCurrencyQuery';
import { keepCreditCovered } from './keepCreditCovered';
import { readStoredTransaction, resolveSubmitTransactionMode, updateTransaction } from './transactionEdits';

type Db = Kysely<ClinicDatabase>;

/** The columns that the forms of payments edit, both of patients' payments and of payouts to members. */
export const PAYMENT_COLUMNS = {
  amount: readAmount,
  currency: storedText,
  treatment_id: storedText,
  notes: storedText,
  due_at: storedText,
  paid_at: storedText,
} satisfies EditedColumns<'transactions'>;

export type PatientTransactionValues = StoredValues<typeof PAYMENT_COLUMNS> & {
  /** The payment to correct, whose missing values stay as they are; none for a new one. */
  id?: string | null;
  /** Undefined keeps the stored wallet. */
  wallet_key?: string | null;
  /** From the entered currency into the treatment's. Without it, the clinic's rate on the payment's day is used. */
  rate?: CurrencyRate | null;
};

type Options = {
  values: PatientTransactionValues;
  patientId: string;
  organizationId: string;
  defaultCurrency: string;
  createdByMemberId?: string | null;
  /** Whether this device has all of the patient's credit, and so can refuse changes that would overdraw it. */
  isCreditKnown?: boolean;
};

/**
 * `walletKind` comes back only for a new payment; a correction returns the id alone.
 */
type Result = { transactionId: string; walletKind?: 'custom' | 'default' };

/**
 * Exported because the form's validation shows the same text before anything is submitted.
 */
export const MISSING_RATE_ERROR = 'سعر الصرف غير متوفر، لا يمكن حفظ الدفعة';
export const CREDIT_SPENT_EDIT_ERROR =
  'تعذّر تعديل الدفعة: سيصبح رصيد المريض سالبًا في إحدى العملات لأنّ الرصيد مُستخدَم على معالجات';

/**
 * Rejects a zero, negative, NaN or infinite `buy_rate` as well as a missing rate, so that
 * `convertToTreatment` looks up the clinic's rate instead of converting with it.
 */
const isUsable = (rate: CurrencyRate | null | undefined): rate is CurrencyRate =>
  !!rate && Number.isFinite(rate.buy_rate) && rate.buy_rate > 0;

/**
 * What the amount and currency entered mean for the row and its wallet. `columns` is empty when an
 * edit touches neither, so spreading it over the changes leaves the stored money alone.
 */
type Money = {
  columns: Partial<Pick<StoredRow<'transactions'>, 'amount' | 'currency' | 'preferred_display_currency'>>;
  /** The currency of the money in its wallet. */
  walletCurrency: string;
  /** The amount handed over, if the row's own amount is converted from it. */
  entered?: EnteredAmount;
};

/**
 * A payment's row is in the currency of its treatment. If another currency was handed over, that amount is stored too.
 */
const convertToTreatment = async (
  db: Db,
  { values, organizationId, defaultCurrency }: Pick<Options, 'values' | 'organizationId' | 'defaultCurrency'>,
): Promise<Money> => {
  const treatment = await createBuildTreatmentCurrencyQuery(
    values.treatment_id,
    defaultCurrency,
  )(db).executeTakeFirst();
  // A treatment that isn't found and one without a currency both count as being in the clinic's
  // default currency.
  const currency = treatment?.currency || defaultCurrency;
  // A missing currency means the treatment's own, so nothing is converted. A missing amount
  // becomes 0, so a caller that changes only the currency must send the amount too, or 0 is
  // stored; `paymentChanges` groups the two for this reason.
  const entered = { amount: values.amount ?? 0, currency: values.currency || currency };
  if (entered.currency === currency) {
    // The explicit null clears the display currency that an earlier conversion may have left on a
    // corrected row.
    return { columns: { ...entered, preferred_display_currency: null }, walletCurrency: currency };
  }
  // A usable rate from the caller wins, which lets a rate adjusted to pay off the treatment take
  // effect. Otherwise the day of `paid_at` decides, or the present moment for a payment that is
  // only promised.
  const rate = isUsable(values.rate)
    ? values.rate
    : await getClosestCurrencyRate(db, {
        organizationId,
        paidAt: values.paid_at ? new Date(values.paid_at) : new Date(),
        fromCurrency: entered.currency,
        toCurrency: currency,
      });
  if (!rate) throw new UserFacingError(MISSING_RATE_ERROR);
  const amount = roundToCents(convertAmount(entered.amount, entered.currency, currency, rate));
  // The two currencies differ on purpose: the row counts towards the treatment in the treatment's
  // currency, while the wallet receives the currency that was handed over.
  return {
    columns: { amount, currency, preferred_display_currency: entered.currency },
    walletCurrency: entered.currency,
    entered,
  };
};

/**
 * Does its lookups before the transaction, so a missing rate or patient ends it with nothing
 * written.
 */
const insertPayment = async (db: Db, options: Options): Promise<Result> => {
  const { values, patientId, createdByMemberId = null } = options;
  const money = await convertToTreatment(db, options);
  const { wallet_key: walletKey } = values;
  // A new row has no stored wallet to keep, so undefined becomes null here, unlike in
  // `editPayment`.
  const walletId = (await resolveWalletIdForWrite(db, { walletKey, walletCurrency: money.walletCurrency })) ?? null;
  // The row belongs to the organization of the patient's profile; `organizationId` from the
  // options serves only to look up the rate. An unknown patient throws.
  const patient = db.selectFrom('patient_profiles').select('organization_id').where('id', '=', patientId);
  const { organization_id } = await patient.executeTakeFirstOrThrow();
  const now = new Date().toISOString();
  const id = createId();
  // `money.columns` must follow the entered values to replace them: if 30 was handed over and
  // converts to 100 in the treatment's currency, the row stores 100 and `entered` keeps the 30.
  const row = {
    ...storedColumns(PAYMENT_COLUMNS, values),
    ...money.columns,
    id,
    organization_id,
    kind: 'paid_by_patient_to_organization',
    patient_profile_id: patientId,
    wallet_id: walletId,
    created_by_member_id: createdByMemberId,
    created_at: now,
    updated_at: now,
  };
  await db.transaction().execute(async (transaction) => {
    await transaction
      .insertInto('transactions')
      .values(row as StoredRow<'transactions'>)
      .execute();
    if (money.entered) await insertEnteredAmount(transaction, id, money.entered, now);
  });
  return { transactionId: id, walletKind: walletKindOfId(walletId) };
};

/**
 * Corrects a stored payment or deposit. Values left undefined stay as they are, and the kind of
 * the stored row, not the caller, decides whether it is treated as credit.
 */
const editPayment = async (db: Db, options: Options): Promise<Result> => {
  const { values, isCreditKnown = true } = options;
  const id = values.id ?? '';
  const stored = await readStoredTransaction(db, id);
  const isDeposit = isOfKind(PATIENT_CREDIT_DEPOSIT_KINDS, stored.kind);
  if (!isDeposit && !isOfKind(PATIENT_PAYMENT_KINDS, stored.kind)) {
    throw new Error(`submitPatientTransaction called on a row of another kind (id=${id}, kind=${stored.kind})`);
  }

  // Three cases: a payment with new money is converted again, a deposit with new money keeps the
  // currency given, and without new money no column changes.
  const readMoney = async (): Promise<Money> => {
    const isGiven = values.amount !== undefined || values.currency !== undefined;
    if (isGiven && !isDeposit) {
      // The stored treatment only fills in when `values` has no `treatment_id`, so moving a
      // payment to another treatment converts it into that treatment's currency.
      return convertToTreatment(db, { ...options, values: { treatment_id: stored.treatment_id, ...values } });
    }
    const currency = values.currency || stored.currency || options.defaultCurrency;
    // The wallet's currency is needed even when the money is unchanged, because the edit may still
    // choose another wallet.
    if (!isGiven) return { columns: {}, walletCurrency: walletCurrencyOf({ ...stored, currency }) };
    // Credit is never converted: it has no treatment yet whose currency it could be in.
    const columns = { amount: values.amount, currency, preferred_display_currency: null };
    return { columns, walletCurrency: currency };
  };
  const money = await readMoney();
  await assertKeepsPaymentCurrency(db, id, money.walletCurrency);
  const { wallet_key: walletKey } = values;
  const { walletCurrency } = money;
  // Undefined is passed on here rather than turned into null: the update then leaves out
  // `wallet_id` and the stored wallet stays.
  const walletId = await resolveWalletIdForWrite(db, { walletKey, walletCurrency, transactionId: id });

  const now = new Date().toISOString();
  // `amount` and `currency` are taken out so that the entered values can't reach the row
  // unconverted; they return through `money.columns`.
  const { amount, currency, treatment_id, ...others } = storedColumns(PAYMENT_COLUMNS, values);
  const changes = {
    ...others,
    // Credit is for no treatment.
    ...(!isDeposit && treatment_id !== undefined && { treatment_id }),
    ...money.columns,
    ...(walletId !== undefined && { wallet_id: walletId }),
    updated_at: now,
  };
  const isCredit = isDeposit || isOfKind(PATIENT_CREDIT_WITHDRAWAL_KINDS, stored.kind);
  // Without credit involved the patient is null. Deposits and withdrawals both count, since
  // changing either alters the patient's balance.
  const covered = {
    patientId: isCredit ? stored.patient_profile_id : null,
    isCreditKnown,
    refusal: CREDIT_SPENT_EDIT_ERROR,
  };
  // An error thrown in here, such as a refusal over spent credit, rolls back the row and the
  // entered amount together.
  await db.transaction().execute((transaction) =>
    keepCreditCovered(transaction, covered, async () => {
      await updateTransaction(transaction, stored, changes);
      if (money.entered) await replaceEnteredAmount(transaction, id, money.entered, now);
    }),
  );
  return { transactionId: id };
};

/** Records a patient's payment for a treatment, or corrects one, or a deposit of credit. */
export const submitPatientTransaction = async (db: Db, options: Options): Promise<Result> => {
  const { id, amount, treatment_id } = options.values;
  // Zero and a missing amount pass; in a correction a missing one means unchanged.
  if ((amount ?? 0) < 0) throw new UserFacingError(NEGATIVE_AMOUNT_ERROR);
  if (treatment_id) await assertTreatmentsOfPatient(db, options.patientId, [treatment_id]);
  const submit = { insert: insertPayment, update: editPayment }[resolveSubmitTransactionMode(id)];
  return submit(db, options);
};

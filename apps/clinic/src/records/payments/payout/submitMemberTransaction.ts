/*
 * Writes payouts to members into `transactions`, either as a new row or as a correction of a
 * stored one. `submitMemberTransaction` checks the amount, and the presence of an id then decides
 * between `insertPayout` and `editPayout`. Both take the currency from the treatment rather than
 * trusting the submitted one, except that a correction may keep the currency already stored.
 */
import type { ClinicDatabase, StoredRow } from '@quorvelane/domain/tables';
import { MEMBER_PAYMENT_KINDS, type TransactionKind } from '@quorvelane/domain/transactionKinds';
import type { Kysely } from 'kysely';
import { type StoredValues, storedColumns } from '#/library/data/storedColumns';
import { resolveWalletIdForWrite } from '#/records/money/wallets/resolveWalletIdForWrite';
import { createId } from '#/utils/createId';
import { NEGATIVE_AMOUNT_ERROR } from '#/utils/evaluateExpression';
import { UserFacingError } from '#/utils/UserFacingError';
import { correctSpentMoney, keepsCurrency } from '../correctSpentMoney';
import { readTreatmentCurrency } from '../expense/readTreatmentCurrency';
import { PAYMENT_COLUMNS } from '../payment/submitPatientTransaction';
import { readStoredTransaction, resolveSubmitTransactionMode } from '../payment/transactionEdits';

type Db = Kysely<ClinicDatabase>;
type Row = StoredRow<'transactions'>;

/**
 * `wallet_key` is not a column of the row; it is resolved to a `wallet_id` when the payout is
 * written.
 */
export type PayoutValues = StoredValues<typeof PAYMENT_COLUMNS> & {
  /** The payout to correct, whose missing values stay as they are; none for a new one. */
  id?: string | null;
  /** Undefined keeps the stored wallet. */
  wallet_key?: string | null;
};

type Options = {
  values: PayoutValues;
  /** The member who is paid. */
  memberId: string;
  /**
   * Used for new payouts alone; a correction leaves the stored creator.
   */
  createdByMemberId?: string | null;
};

const PAYOUT: TransactionKind = 'paid_by_organization_to_organization_member';
export const PAYOUT_TREATMENT_GONE_ERROR = 'لم تُحفظ الدفعة: حُذفت هذه المعالجة في هذه الأثناء، أو لم تعد متاحة لك.';
const PAYEE_GONE_ERROR = 'لم تُحفظ الدفعة: لم يعد هذا العضو متاحًا لك.';

/** A payout's currency is that of its treatment. */
const readCurrency = async (db: Db, treatmentId: string | null | undefined): Promise<string> => {
  // Without a currency there is nothing to count the payout in, so a treatment that can't be read
  // stops the write here.
  const currency = await readTreatmentCurrency(db, treatmentId);
  if (!currency) throw new UserFacingError(PAYOUT_TREATMENT_GONE_ERROR);
  return currency;
};

const insertPayout = async (db: Db, { values, memberId, createdByMemberId = null }: Options): Promise<string> => {
  // The treatment and the payee are both looked up before the insert, so if either is gone no row
  // is written.
  const currency = await readCurrency(db, values.treatment_id);
  const payee = await db
    .selectFrom('user_organization_associations')
    .select('organization_id')
    .where('id', '=', memberId)
    .executeTakeFirst();
  if (!payee) throw new UserFacingError(PAYEE_GONE_ERROR);
  // Matched against the treatment's currency, not the submitted one, so that the wallet fits what
  // the row will say.
  const walletId = await resolveWalletIdForWrite(db, { walletKey: values.wallet_key, walletCurrency: currency });
  const now = new Date().toISOString();
  // The submitted values are spread first so that the fields below override them. A payout
  // submitted in USD for a treatment in another currency is stored in the treatment's.
  const row = {
    ...storedColumns(PAYMENT_COLUMNS, values),
    id: createId(),
    organization_id: payee.organization_id,
    kind: PAYOUT,
    currency,
    payee_organization_association_id: memberId,
    wallet_id: walletId ?? null,
    created_by_member_id: createdByMemberId,
    created_at: now,
    updated_at: now,
  };
  await db
    .insertInto('transactions')
    .values(row as Row)
    .execute();
  return row.id;
};

const editPayout = async (db: Db, { values }: Options): Promise<string> => {
  const stored = await readStoredTransaction(db, values.id ?? '');
  // Throws a plain error, not a `UserFacingError`, because a wrong kind of row is a mistake of the
  // caller and nothing the user can correct.
  if (!MEMBER_PAYMENT_KINDS.some((kind) => kind === stored.kind)) {
    throw new Error(`submitMemberTransaction called on a row of another kind (id=${stored.id}, kind=${stored.kind})`);
  }
  const columns = storedColumns(PAYMENT_COLUMNS, values);
  // Keeping the stored currency avoids reading the treatment again, so a note can be corrected
  // even after the treatment was priced in another currency. Otherwise the submitted treatment
  // decides, or the stored one if none is submitted.
  const currency = keepsCurrency(stored, { treatment_id: values.treatment_id, currency: values.currency })
    ? (stored.currency as string)
    : await readCurrency(db, values.treatment_id ?? stored.treatment_id);
  await correctSpentMoney(db, stored, { columns, currency, walletKey: values.wallet_key });
  return stored.id;
};

/** Records what the clinic paid a member for a treatment, or corrects it. Who was paid never changes. */
export const submitMemberTransaction = async (db: Db, options: Options): Promise<{ transactionId: string }> => {
  const { id, amount } = options.values;
  // A missing amount counts as 0 and passes, because a correction may change just a note.
  if ((amount ?? 0) < 0) throw new UserFacingError(NEGATIVE_AMOUNT_ERROR);
  const submit = { insert: insertPayout, update: editPayout }[resolveSubmitTransactionMode(id)];
  return { transactionId: await submit(db, options) };
};

/*
 * Runs the three deletions of the ledger: a single transaction, a whole payment group and a
 * transfer between wallets. Each one prepares a question, waits for the answer and only then calls
 * its `write`; a failed write ends in an alert. A payment takes a longer path: its rows are first
 * read from the database, and one row that may not be deleted stops the deletion before the
 * question is asked. The functions are memoized together, so they change only when one of the hook
 * values they use does.
 */
import { useMemo } from 'react';
import { useAlert, useConfirmAsync } from '#/components/alert/useConfirm';
import { useAmountText } from '#/components/money/useAmountText';
import { useSystem } from '#/library/data/liveQueries';
import { explainFailure } from '#/library/explainFailure';
import { useLocale } from '#/library/locale/LocaleProvider';
import { createLogger } from '#/library/logging/createLogger';
import { useCan } from '#/library/permissions/useCan';
import { useTracking } from '#/library/tracking/useTracking';
import { useOrganization } from '#/library/user/organizationContext';
import { deleteWalletTransfer } from '#/records/money/walletTransfers/deleteWalletTransfer';
import { useNamesakeText } from '#/records/patients/namesakes/useNamesakeText';
import { CREDIT_READ_ABILITY } from '#/records/payments/credit/usePatientBalance';
import type { AmountText } from '#/records/payments/excessQuestion';
import { deletePayment } from '#/records/payments/payment/deletePayment';
import { deleteTransaction } from '#/records/payments/payment/deleteTransaction';
import { oneAtATime } from '#/utils/oneAtATime';
import { transactionEditorOf } from '../editing/transactionEditorOf';
import type { TransactionListRow } from '../list/TransactionListRow';
import { decodeTransactionRow } from '../list/transactionRows';
import { createBuildPaymentRowsQuery } from '../list/usePaymentRows';
import { formatPaymentItemsCount } from '../paymentGroups/paymentGroupTexts';
import { describeTransaction, numberedNameOf, payeeNameOf } from './describeTransaction';
import { addUp, sharedBy } from './transactionListItems';

const logger = createLogger('TransactionListContent');

type Format = (count: number) => string;
/**
 * What the dialog shows, together with the `write` that runs after a yes. `write` is a function,
 * so preparing a question doesn't start the deletion.
 */
type Question = { title: string; about?: string; message: string; confirmLabel?: string; write: () => Promise<void> };

const PAYMENT_QUESTION = { title: 'حذف الدفعة', confirmLabel: 'حذف الدفعة' };

/**
 * The wording follows the editor that belongs to the row: rows of the payment editor are called
 * payments, all others transactions. Callers add `write` themselves.
 */
const questionOf = (row: TransactionListRow): Omit<Question, 'write'> =>
  transactionEditorOf(row) === 'payment'
    ? { ...PAYMENT_QUESTION, message: 'لا يمكن استعادة هذه الدفعة بعد الحذف.' }
    : { title: 'حذف المعاملة', message: 'سيؤدي هذا إلى تغيير الحسابات المالية للعيادة.' };

const PARTLY_DENIED = 'لا يمكنك حذف هذه الدفعة كاملةً، لأن فيها بنودًا ليس لديك صلاحية حذفها.';

/** Describes all that is deleted with a payment, of which the list may show only a part. */
const describePayment = (
  rows: readonly TransactionListRow[],
  amountText: AmountText,
  format: Format,
  writeNumber: ReturnType<typeof useNamesakeText>,
): string => {
  const [first] = rows;
  const payee = sharedBy(rows, payeeNameOf);
  // The shared id only tells whether one patient can be named; the name itself is taken from the
  // first row.
  const patient =
    sharedBy(rows, ({ patient_profile_id }) => patient_profile_id) && first && numberedNameOf(first, writeNumber);
  // The payee comes before the patient. If the rows share neither, the sentence names nobody.
  const whom = payee ? ` إلى ${payee}` : patient ? ` من ${patient}` : '';
  // Totals are written without their sign: -50 in one currency and 20 in another become "50 + 20",
  // each with its currency.
  const amounts = addUp(rows).map(({ amount, currency }) => amountText({ amount: Math.abs(amount), currency }));
  return `ستُحذف الدفعة${whom} كاملةً: ${amounts.join(' + ')} (${formatPaymentItemsCount(rows.length, format)}). لا يمكن استعادتها بعد الحذف.`;
};

/** Deletes a transaction, a payment group or a transfer after a confirmation, or says why it can't be deleted. */
export const useDeleteMoney = () => {
  const { db, dialect, dbHelpers } = useSystem();
  const amountText = useAmountText();
  const { numberFormatter } = useLocale();
  const writeNumber = useNamesakeText();
  const { organizationId } = useOrganization();
  const { trackEvent } = useTracking();
  const isCreditKnown = useCan(CREDIT_READ_ABILITY).ok;
  const alert = useAlert();
  const confirm = useConfirmAsync();
  return useMemo(() => {
    const explain = (error: unknown) => {
      logger.error('delete transaction failed', error);
      alert('لم يُحذف شيء', explainFailure(error, 'بقي كل شيء كما كان'));
    };
    const confirmAndDelete = async ({ write, ...question }: Question) => {
      // The order of the spread matters: a question may replace the default label, but it can't
      // turn off `isDestructive`. Without a yes, `write` is never called.
      if (!(await confirm({ confirmLabel: 'حذف', ...question, isDestructive: true }))) return;
      // The failure is handled here, so the returned promise also resolves when nothing could be
      // deleted. Callers that need to know of a success must act inside `write`.
      await write().catch(explain);
    };
    // Rows and transfers share this one wrapper. `deletePayment` has its own, which also spans the
    // reading of its rows, and therefore calls the unwrapped function.
    const confirmAndDeleteOnce = oneAtATime(confirmAndDelete);
    return {
      deleteRow: (row: TransactionListRow, onDeleted?: () => void) =>
        confirmAndDeleteOnce({
          ...questionOf(row),
          about: describeTransaction(row, {}, writeNumber).name,
          // The order matters: if the deletion rejects, neither the event nor `onDeleted` follows.
          write: async () => {
            await deleteTransaction(db, { transactionId: row.id, isCreditKnown });
            trackEvent('transaction:deleted', { transactionId: row.id });
            onDeleted?.();
          },
        }),
      /** Deletes all rows of a payment group, or none. */
      deletePayment: oneAtATime(async (paymentGroupId: string, canDelete: (row: TransactionListRow) => boolean) => {
        const build = createBuildPaymentRowsQuery(paymentGroupId);
        const stored = await build(db, dialect, dbHelpers).execute().catch(explain);
        // `explain` returns nothing, so a failed read arrives here as undefined, after its alert
        // was shown.
        if (!stored) return;
        const rows = stored.map(decodeTransactionRow);
        // Checked against the stored rows rather than those on screen, because a filtered list may
        // lack the very row that the member may not delete.
        if (!rows.every(canDelete)) return alert(PAYMENT_QUESTION.title, PARTLY_DENIED);
        await confirmAndDelete({
          ...PAYMENT_QUESTION,
          message: describePayment(rows, amountText, numberFormatter.format, writeNumber),
          write: async () => {
            await deletePayment(db, { paymentGroupId, isCreditKnown });
            trackEvent('transaction:payment_group_deleted', { paymentGroupId });
          },
        });
      }),
      deleteTransfer: (transferGroupId: string) =>
        confirmAndDeleteOnce({
          title: 'حذف التحويل',
          message: 'سيعود المبلغ إلى المحفظة التي حُوّل منها.',
          write: () => deleteWalletTransfer(db, { transferGroupId, organizationId }),
        }),
    };
  }, [
    db,
    dialect,
    dbHelpers,
    amountText,
    numberFormatter,
    writeNumber,
    organizationId,
    trackEvent,
    isCreditKnown,
    alert,
    confirm,
  ]);
};

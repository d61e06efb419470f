import { useMemo } from 'react';
import { useAlert, useConfirmAsync } from '#/components/alert/useConfirm';
import { useSystem } from '#/library/data/liveQueries';
import { explainFailure } from '#/library/explainFailure';
import { createLogger } from '#/library/logging/createLogger';
import { useCan } from '#/library/permissions/useCan';
import { useTracking } from '#/library/tracking/useTracking';
import { useOrganization } from '#/library/user/organizationContext';
import { deleteWalletTransfer } from '#/records/money/walletTransfers/deleteWalletTransfer';
import { CREDIT_READ_ABILITY } from '#/records/payments/credit/usePatientBalance';
import { deleteTransaction } from '#/records/payments/payment/deleteTransaction';
import { oneAtATime } from '#/utils/oneAtATime';
import { transactionEditorOf } from '../editing/transactionEditorOf';
import type { TransactionListRow } from '../list/TransactionListRow';

const logger = createLogger('TransactionListContent');

type Question = { title: string; message: string; confirmLabel?: string; write: () => Promise<void> };

const questionOf = (row: TransactionListRow): Omit<Question, 'write'> =>
  transactionEditorOf(row) === 'payment'
    ? {
        title: 'حذف الدفعة',
        message: 'لا يمكن استعادة هذه الدفعة بعد الحذف.',
        confirmLabel: 'حذف الدفعة',
      }
    : { title: 'حذف المعاملة', message: 'سيؤدي هذا إلى تغيير الحسابات المالية للعيادة.' };

/** Deletes a money row, or both of a transfer, once somebody has agreed to it; says why one must stay. */
export const useDeleteMoney = () => {
  const { db } = useSystem();
  const { organizationId } = useOrganization();
  const { trackEvent } = useTracking();
  const isCreditKnown = useCan(CREDIT_READ_ABILITY).ok;
  const alert = useAlert();
  const confirm = useConfirmAsync();
  return useMemo(() => {
    const ask = oneAtATime(async ({ write, ...question }: Question) => {
      if (!(await confirm({ confirmLabel: 'حذف', ...question, isDestructive: true }))) return;
      try {
        await write();
      } catch (error) {
        logger.error('delete transaction failed', error);
        alert('لم يُحذف شيء', explainFailure(error, 'بقي كل شيء كما كان'));
      }
    });
    return {
      deleteRow: (row: TransactionListRow, onDeleted?: () => void) =>
        ask({
          ...questionOf(row),
          write: async () => {
            await deleteTransaction(db, { transactionId: row.id, isCreditKnown });
            trackEvent('transaction:deleted', { transactionId: row.id });
            onDeleted?.();
          },
        }),
      deleteTransfer: (transferGroupId: string) =>
        ask({
          title: 'حذف التحويل',
          message: 'سيعود المبلغ إلى المحفظة التي حُوّل منها.',
          write: () => deleteWalletTransfer(db, { transferGroupId, organizationId }),
        }),
    };
  }, [db, organizationId, trackEvent, isCreditKnown, alert, confirm]);
};

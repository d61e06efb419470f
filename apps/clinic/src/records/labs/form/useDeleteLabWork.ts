/*
 * The hook returns a handler that deletes one item of lab work. It counts the item's transactions
 * first, then asks, deletes, tracks and calls `onDeleted`, in that order. A failure of the count,
 * the question or the deletion is logged and shown in an alert.
 */
import { useAlert, useConfirmAsync } from '#/components/alert/useConfirm';
import { useSystem } from '#/library/data/liveQueries';
import { createLogger } from '#/library/logging/createLogger';
import { useTracking } from '#/library/tracking/useTracking';
import { deleteLabWorkItem } from '../deleteLabWorkItem';
import { countLabWorkItemTransactions } from '../labWorkPayments';

const logger = createLogger('LabWorkForm');

const NOT_DELETED = 'تعذّر حذف العمل المخبري';

/** Deletes lab work after a confirmation. Lab work with payments can't be deleted. */
export const useDeleteLabWork = (onDeleted: () => void) => {
  const { db } = useSystem();
  const { trackEvent } = useTracking();
  const alert = useAlert();
  const confirm = useConfirmAsync();
  return async ({ id: labWorkItemId, name }: { id: string; name: string | null }) => {
    try {
      // Counting before asking spares the user a confirmation for a deletion that would then be
      // refused.
      if ((await countLabWorkItemTransactions(db, labWorkItemId)) > 0) {
        const message =
          'لا يمكن حذف هذا العمل المخبري لوجود دفعات مرتبطة به. احذف الدفعات المرتبطة أولًا ثم أعد المحاولة.';
        return alert(NOT_DELETED, message, [{ text: 'حسنًا', style: 'cancel' }]);
      }
      const isAgreed = await confirm({
        title: 'حذف العمل المخبري',
        about: name ?? undefined,
        message:
          'عند حذف العمل المخبري، تُحذف تكلفته المسجلة كنفقة على المعالجة. سيؤدي هذا إلى تغيير الحسابات المالية لهذه المعالجة.',
        confirmLabel: 'حذف العمل المخبري',
        isDestructive: true,
      });
      // Declining ends the handler without an alert, a tracked event or a call of `onDeleted`.
      if (!isAgreed) return;
      await deleteLabWorkItem(db, labWorkItemId);
      // Tracked after the awaited deletion, so a deletion that fails is not counted.
      trackEvent('lab_work:deleted', { labWorkItemId });
      onDeleted();
    } catch (error) {
      logger.error('Failed to delete lab work item', error);
      alert(NOT_DELETED, 'بقي كل شيء كما كان. يرجى إعادة المحاولة.');
    }
  };
};

/*
 * Gives the caller a function that asks for confirmation, then deletes the account on the server
 * and signs the user out.
 */
import { useConfirmDestructiveAction } from '#/components/alert/useConfirm';
import { showToast } from '#/components/toast';
import { trpc } from '#/library/api/trpc';
import { explainFailure } from '#/library/explainFailure';
import { createLogger } from '#/library/logging/createLogger';
import { useSignOutAndPurge } from '#/library/signOut/useSignOutAndPurge';

const logger = createLogger('DeleteEmptyAccount');

const DELETE = 'حذف الحساب';

/** For an account that was opened by mistake, and has neither a clinic nor a name: it goes at once, after a question. */
export const useDeleteEmptyAccount = () => {
  const confirm = useConfirmDestructiveAction();
  const leave = useSignOutAndPurge({ destination: '/account-deleted' });
  // Signs out only after the server has deleted the account. If that fails, the session stays, a
  // toast says why, and the user can try again.
  const remove = async () => {
    try {
      await trpc.account.deleteEmpty.mutate();
    } catch (error) {
      logger.error('Failed to delete an empty account', error);
      return showToast({ id: 'account-kept', text: explainFailure(error, 'لم يُحذف الحساب'), tone: 'error' });
    }
    await leave();
  };
  return () =>
    confirm({
      title: DELETE,
      message: 'لا عيادة في هذا الحساب، وسيُحذف فورًا. بعدها يمكن إضافة رقمه أو بريده الإلكتروني إلى حساب آخر.',
      destructiveActionLabel: DELETE,
      // The promise can be dropped here, since a failed deletion is handled within remove.
      onDestructiveActionPress: () => void remove(),
    });
};

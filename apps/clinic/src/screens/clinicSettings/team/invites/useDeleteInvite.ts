import { useState } from 'react';
import { useConfirmDestructiveAction } from '#/components/alert/useConfirm';
import { showToast } from '#/components/toast';
import { trpc } from '#/library/api/trpc';
import { createLogger } from '#/library/logging/createLogger';
import { forReader, gendered } from '#/library/user/gendered';
import { useReaderGender } from '#/library/user/useReaderGender';
import { inviteDeleteErrorMessage } from './inviteDeleteErrorMessage';

const logger = createLogger('TeamInvites');

const QUESTION = gendered('هل أنت متأكد من رغبتك في حذف هذه الدعوة؟', 'هل أنتِ متأكدة من رغبتك في حذف هذه الدعوة؟');

/** Deletes an invitation after a question. The list changes once the deletion is synced. */
export const useDeleteInvite = (organizationId: string, inviteId: string, invitee: string) => {
  const gender = useReaderGender();
  const confirm = useConfirmDestructiveAction();
  const [isDeleting, setIsDeleting] = useState(false);

  const deleteNow = async () => {
    setIsDeleting(true);
    try {
      // Stays marked as being deleted until the sync takes it away, which may have to wait for this device's uploads.
      await trpc.invite.delete.mutate({ organizationId, inviteId });
    } catch (error) {
      setIsDeleting(false);
      logger.warn('Failed to delete invite', error);
      showToast({
        id: `invite-delete-error-${inviteId}`,
        text: inviteDeleteErrorMessage(error, gender),
        tone: 'error',
        place: 'top',
      });
    }
  };
  const askToDelete = () =>
    confirm({
      title: 'حذف الدعوة',
      about: invitee,
      message: forReader(QUESTION, gender),
      onDestructiveActionPress: () => void deleteNow(),
    });
  return { isDeleting, askToDelete };
};

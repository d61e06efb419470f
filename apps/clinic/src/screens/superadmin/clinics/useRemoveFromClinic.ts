import { useConfirmDestructiveAction } from '../../../components/alert/useConfirm';
import { createLogger } from '../../../library/logging/createLogger';
import { useRemoveUserFromOrganization } from '../users/userData';

const logger = createLogger('SuperadminClinicSections');

type Removal = { userId: string; membershipId: string; clinicName: string; isOwner?: boolean };

/** Asks, and then ends somebody's access to a clinic. */
export const useRemoveFromClinic = () => {
  const confirm = useConfirmDestructiveAction();
  const { mutateAsync } = useRemoveUserFromOrganization();
  return ({ userId, membershipId, clinicName, isOwner = false }: Removal) =>
    confirm({
      title: `إزالة من "${clinicName}"`,
      message: `سيفقد المستخدم صلاحيّة الوصول إلى "${clinicName}" وبياناتها.${isOwner ? ' لا يمكن إزالة المالك الوحيد للعيادة.' : ''}`,
      destructiveActionLabel: 'إزالة',
      onDestructiveActionPress: async () => {
        try {
          await mutateAsync({ userId, membershipId });
        } catch (error) {
          logger.error('Failed to remove membership', error);
        }
      },
    });
};

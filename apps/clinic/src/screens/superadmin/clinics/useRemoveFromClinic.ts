/*
 * Returns a function that opens a confirmation and sends the removal only if its destructive
 * button is pressed.
 */
import { useConfirmDestructiveAction } from '#/components/alert/useConfirm';
import { tellFailure } from '#/components/tellFailure';
import { useRemoveUserFromOrganization } from '../users/userData';

/**
 * `isOwner` only adds a sentence about sole owners to the message; the request is the same with or
 * without it, and leaving it out counts as false.
 */
type Removal = { userId: string; membershipId: string; clinicName: string; isOwner?: boolean };

/** Asks for confirmation, then removes somebody from a clinic. */
export const useRemoveFromClinic = () => {
  const confirm = useConfirmDestructiveAction();
  const { mutateAsync } = useRemoveUserFromOrganization();
  return ({ userId, membershipId, clinicName, isOwner = false }: Removal) =>
    confirm({
      title: `إزالة من "${clinicName}"`,
      message: `سيفقد المستخدم صلاحيّة الوصول إلى "${clinicName}" وبياناتها.${isOwner ? ' لا يمكن إزالة المالك الوحيد للعيادة.' : ''}`,
      destructiveActionLabel: 'إزالة',
      // The promise is handed to `tellFailure` together with the text for a failure, so callers of
      // the returned function have no error to handle here.
      onDestructiveActionPress: () =>
        tellFailure('SuperadminClinicSections', mutateAsync({ userId, membershipId }), 'تعذّرت الإزالة من العيادة'),
    });
};

/*
 * Provides a function that removes an operator in three stages: a destructive confirmation, an
 * identity check, and a request that sets their roles to an empty list. There is no form to hold
 * an error, so an incomplete check and a failure are both reported in an alert.
 */
import type { PlatformAdmin } from '@quorvelane/superadmin-db/answers';
import { useCallback } from 'react';
import { useAlert, useConfirmDestructiveAction } from '#/components/alert/useConfirm';
import { errorMessage } from '#/components/forms/errorMessage';
import { usePlatformStepUp } from '../frame/usePlatformStepUp';
import { adminDisplayName } from './adminDisplayName';
import { useSetAdminRoles } from './adminQueries';
import { GRANT } from './grant';

/** Asks for confirmation, then removes all of an operator's roles, and with them their exceptions. */
export const useRemoveAdmin = () => {
  const confirm = useConfirmDestructiveAction();
  const alert = useAlert();
  const { mutateAsync: setRoles } = useSetAdminRoles();
  const { guard } = usePlatformStepUp(GRANT, { reason: 'لإزالة مشرف من المنصّة' });

  return useCallback(
    (admin: PlatformAdmin) => {
      const { userId } = admin;
      const remove = async () => {
        try {
          // Removal is the ordinary role change with no roles left. The reason is a fixed text
          // because nobody is asked for one here.
          const { ran } = await guard(() => setRoles({ userId, roles: [], reason: 'إزالة من مشرفي المنصّة' }));
          if (!ran) alert('لم يكتمل تأكيد الهوية', 'لم تُجرَ أي تغييرات على هذا المشرف.');
        } catch (failure) {
          alert('تعذّرت إزالة المشرف', errorMessage(failure, 'حدث خطأ غير متوقع.'));
        }
      };
      const name = `"${adminDisplayName(admin)}"`;
      confirm({
        title: `إزالة ${name} من مشرفي المنصّة`,
        message: `سيفقد ${name} كل أدواره وتجاوزاته على المنصّة ولن يصل إلى أي من أقسام إدارة المنصّة. يمكن منحها له مجدّدًا لاحقًا.`,
        destructiveActionLabel: 'إزالة',
        // The promise can be dropped because `remove` catches a failed request itself.
        onDestructiveActionPress: () => void remove(),
      });
    },
    [confirm, alert, guard, setRoles],
  );
};

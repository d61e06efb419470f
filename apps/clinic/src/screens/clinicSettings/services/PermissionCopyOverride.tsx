/*
 * Wraps a part of the screen in a second provider of permission texts, derived from the texts that
 * apply around it.
 */
import { type ReactNode, useMemo } from 'react';
import { useAlert } from '#/components/alert/useConfirm';
import { ProtectedUiCopyProvider, useProtectedUiCopy } from '#/components/permissions/protectedUiCopy';
import { RefusedEachTime } from '#/components/permissions/refusedOnce';
import { overridePermissionCopy, type PermissionDenialCopy } from './overridePermissionCopy';

/** Makes the buttons in `children` explain a missing permission with the texts of `copy`. */
export function PermissionCopyOverride({ copy, children }: { copy: PermissionDenialCopy; children: ReactNode }) {
  const base = useProtectedUiCopy();
  const alert = useAlert();
  // Keeps the same object while its three inputs stay the same, so that readers of the provider
  // aren't given a new value at each render.
  const overridden = useMemo(
    () => overridePermissionCopy(base, copy, (title, message) => alert(title, message, [{ text: 'حسناً' }])),
    [base, copy, alert],
  );
  return (
    <RefusedEachTime>
      <ProtectedUiCopyProvider copy={overridden}>{children}</ProtectedUiCopyProvider>
    </RefusedEachTime>
  );
}

import type { ProtectedUiCopy } from '#/components/permissions/protectedUiCopy';
import { isForLackOfRight } from '#/library/permissions/pickPrimaryReason';

/** Texts that explain why an action needs another permission than usual. */
export type PermissionDenialCopy = { title: string; body: string; tooltip: string };

/** The texts of `base`, except for a missing permission, which is explained by the given ones. */
export const overridePermissionCopy = (
  base: ProtectedUiCopy,
  { title, body, tooltip }: PermissionDenialCopy,
  showAlert: (title: string, message: string) => void,
): ProtectedUiCopy => ({
  ...base,
  alert: (reasons, surface) => (isForLackOfRight(reasons) ? showAlert(title, body) : base.alert(reasons, surface)),
  tooltip: (reasons, surface) => (isForLackOfRight(reasons) ? tooltip : base.tooltip(reasons, surface)),
  nonIdealState: (reasons, surface) =>
    isForLackOfRight(reasons) ? { title, subtitle: body } : base.nonIdealState(reasons, surface),
  permissionHelp: (reasons, trigger) => {
    const help = base.permissionHelp(reasons, trigger);
    return isForLackOfRight(reasons) ? { ...help, description: body } : help;
  },
});

import type { Ability } from '@quorvelane/domain/permissions';
import { useCan } from '#/library/permissions/useCan';
import type { NonIdealStateAction } from '../NonIdealState';
import { isHiddenByRecordState } from './denialEffects';
import { useOpenPermissionHelp } from './permissionHelpController';
import { useProtectedUiCopy } from './protectedUiCopy';

/** The action of an empty state; for members without the right, a button that says whom to ask for it. */
export const useProtectedNonIdealAction = (
  ability: Ability,
  action?: NonIdealStateAction,
): NonIdealStateAction | undefined => {
  const { ok, reasons } = useCan(ability);
  const copy = useProtectedUiCopy();
  const openHelp = useOpenPermissionHelp();
  if (ok) return action;
  if (isHiddenByRecordState(reasons)) return undefined;
  return {
    label: copy.permissionHelp(reasons, 'non_ideal_state').triggerLabel,
    onPress: () => openHelp({ reasons, trigger: 'non_ideal_state' }),
    action: 'secondary',
    variant: 'outline',
    testID: action?.testID,
  };
};

import type { Ability, AbilityReason } from '@quorvelane/domain/permissions';
import { useCan } from '#/library/permissions/useCan';
import { isHiddenByRecordState } from './denialEffects';

export type MenuItemProtectProps = {
  isDisabled: boolean;
  disabled: boolean;
  allowed: boolean;
  reasons: readonly AbilityReason[];
  /** The item should be left out, because the state of the record rules it out. */
  isHidden: boolean;
};

/** For a menu item that not everybody may choose: `<Item {...protection}>`. */
export const useMenuItemProtectProps = ({
  ability,
  isDisabled = false,
  disabled = false,
}: {
  ability: Ability;
  isDisabled?: boolean;
  disabled?: boolean;
}): MenuItemProtectProps => {
  const { ok, reasons } = useCan(ability);
  return {
    isDisabled: !ok || isDisabled,
    disabled: !ok || disabled,
    allowed: ok,
    reasons,
    isHidden: !ok && isHiddenByRecordState(reasons),
  };
};

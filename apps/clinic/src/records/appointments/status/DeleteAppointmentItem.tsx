/*
 * Renders the menu item for deleting an appointment, or nothing if the ability hides it; checking
 * the stored appointment and asking for confirmation are left to `onPress`.
 */
import type { Ability } from '@quorvelane/domain/permissions';
import Trash from 'lucide-react-native/icons/trash-2';
import { menuParts } from '#/components/layers/MenuParts';
import { useMenuItemProtectProps } from '#/components/permissions/useMenuItemProtectProps';

const { Item, Label, Icon } = menuParts;
const DELETE_LABEL = 'حذف الموعد';

export function DeleteAppointmentItem({ ability, onPress }: { ability: Ability; onPress: () => void }) {
  // A disabled item also drops its destructive look.
  const { isDisabled, isHidden } = useMenuItemProtectProps({ ability });
  if (isHidden) return null;
  return (
    <Item
      textValue={DELETE_LABEL}
      isDisabled={isDisabled}
      isDestructive={!isDisabled}
      onPress={onPress}
      testID="delete-appointment"
    >
      <Icon as={Trash} />
      <Label>{DELETE_LABEL}</Label>
    </Item>
  );
}

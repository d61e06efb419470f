/*
 * Offers the ways to add documents, once as a toolbar button and once as floating buttons. Neither
 * variant reads files itself: each press is passed to a callback from the parent. An absent
 * callback removes its control, so the parent decides by platform and rights what is on offer.
 * Both variants take icon and label from the same constants, which the empty state uses as well.
 */
import type { Ability } from '@quorvelane/domain/permissions';
import Camera from 'lucide-react-native/icons/camera';
import ChevronDown from 'lucide-react-native/icons/chevron-down';
import ClipboardPaste from 'lucide-react-native/icons/clipboard-paste';
import Plus from 'lucide-react-native/icons/plus';
import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { MultipleFab } from '#/components/floating/MultipleFab';
import { ResponsiveMenu } from '#/components/layers/ResponsiveMenu';
import { ProtectedButton } from '#/components/permissions/ProtectedButton';
import { useIsTabInFront } from '#/components/tabs/tabInFront';
import { useToolbarDensity } from './explorer/toolbar/toolbarDensity';

/**
 * Spread into component props elsewhere, so the keys must stay valid prop names there.
 */
export const ADD_FILES = { icon: Plus, label: 'إضافة ملفات' };
export const TAKE_PHOTO = { icon: Camera, label: 'التقاط صورة' };
const MORE = 'طرق أخرى للإضافة';

type ButtonsProps = {
  /** The right to add documents here. */
  ability: Ability;
  /**
   * Required even for members without the right to add: the toolbar button is still rendered for
   * them, and gets the ability along with this callback.
   */
  onPick: () => void;
  /** Absent where the clipboard can't be read, and for members who may add nothing. */
  onPaste?: () => void;
};

/** The toolbar's button for people with a mouse. For touch screens there is `AddDocumentsFab`. */
export function AddDocumentsButton({ ability, onPick, onPaste }: ButtonsProps) {
  // At "minimal" density only the icon is shown; the aria-label still names the button for screen
  // readers.
  const hasRoom = useToolbarDensity() !== 'minimal';
  // With onPaste, the main button is the "first" part and the arrow beside it the "last", so they
  // look like one split button. Without it, the part is undefined and the main button stands
  // alone.
  return (
    <View className="flex-row">
      <ProtectedButton
        ability={ability}
        part={onPaste && 'first'}
        size="sm"
        aria-label={ADD_FILES.label}
        onPress={onPick}
        testID="add-documents"
      >
        <ButtonIcon as={ADD_FILES.icon} />
        {hasRoom && <ButtonText>{ADD_FILES.label}</ButtonText>}
      </ProtectedButton>
      {onPaste && (
        <ResponsiveMenu
          label={MORE}
          placement="bottom"
          offset={5}
          trigger={(trigger) => (
            <Button
              {...trigger}
              part="last"
              size="sm"
              aria-label={MORE}
              className="px-2.5"
              testID="add-documents-otherwise"
            >
              <ButtonIcon as={ChevronDown} />
            </Button>
          )}
        >
          {({ Item, Icon, Label }) => (
            <Item key="paste" onPress={onPaste} testID="paste-documents">
              <Icon as={ClipboardPaste} />
              <Label>لصق صورة من الحافظة</Label>
            </Item>
          )}
        </ResponsiveMenu>
      )}
    </View>
  );
}

type FabProps = {
  /**
   * Required, unlike the camera: picking files is the primary floating button.
   */
  onPick: () => void;
  /** Absent where there is no camera. */
  onPhotograph?: () => void;
};

/** The floating buttons for touch screens. */
export function AddDocumentsFab({ onPick, onPhotograph }: FabProps) {
  // Shared by both buttons, which have to agree on their corner.
  const placement = 'bottom left';
  // While another tab is in front, this renders nothing, so its buttons don't float over that tab.
  if (!useIsTabInFront()) return null;
  return (
    <MultipleFab
      primary={{ ...ADD_FILES, placement, onPress: onPick, testID: 'add-documents' }}
      secondary1={
        onPhotograph && {
          ...TAKE_PHOTO,
          placement,
          size: 'md',
          className: 'bg-secondary-600 active:bg-secondary-700',
          onPress: onPhotograph,
          testID: 'photograph-document',
        }
      }
    />
  );
}

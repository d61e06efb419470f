/*
 * Draws the controls of a running selection: a button that ends it, a link that selects or clears
 * everything, a few shortcut actions and a button for the menu. The actions come from
 * `useDocumentActions` for the selected documents. The bar picks from them by the ids in
 * `BUTTONS`, in that order, and an id without an action gets no button. The selection itself
 * belongs to the parent, which hears of presses through the callbacks.
 */
import EllipsisVertical from 'lucide-react-native/icons/ellipsis-vertical';
import X from 'lucide-react-native/icons/x';
import { useRef } from 'react';
import { View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { IconButton } from '#/components/IconButton';
import type { ExplorerDocument } from '../ExplorerDocument';
import { type DocumentOperations, useDocumentActions } from './useDocumentActions';

/** The actions with a button of their own; the menu has all of them. */
const BUTTONS = ['share', 'download', 'delete'];

type Props = {
  selected: readonly ExplorerDocument[];
  /**
   * Sets both the words and the effect of the link: when true, a press calls `onClear`, otherwise
   * `onSelectAll`.
   */
  areAllSelected: boolean;
  onSelectAll: () => void;
  onClear: () => void;
  onClose: () => void;
  /** Opens the menu with all actions, beside its button. */
  onMenu: (button: View) => void;
  operations: DocumentOperations;
};

/** Takes the toolbar's place while documents are being selected. */
export function SelectionBar({ selected, areAllSelected, onSelectAll, onClear, onClose, onMenu, operations }: Props) {
  // An action with a `refusal` is only dimmed: its button stays, and a press still calls its
  // `onPress`.
  const actions = useDocumentActions(selected, operations);
  // Null while nothing is selected, as the menu button isn't mounted then; its press handler
  // checks this before it passes the view on.
  const menuButton = useRef<View>(null);
  return (
    <View className="flex-row items-center bg-primary-100 px-1.5 py-2">
      <IconButton
        icon={X}
        label="إنهاء التحديد"
        onPress={onClose}
        iconClassName="text-primary-800"
        testID="end-selection"
      />
      <Button variant="link" size="sm" onPress={areAllSelected ? onClear : onSelectAll} testID="select-all">
        <ButtonText className="text-primary-800">{areAllSelected ? 'إلغاء تحديد الكل' : 'تحديد الكل'}</ButtonText>
      </Button>
      <View className="flex-1" />
      {BUTTONS.flatMap((id) => actions.find((action) => action.id === id) ?? []).map((action) => (
        <IconButton
          key={action.id}
          icon={action.icon}
          label={action.label}
          onPress={action.onPress}
          className={action.refusal ? 'opacity-40' : undefined}
          iconClassName={action.isDestructive ? 'text-error-600' : 'text-primary-800'}
          testID={`selection-${action.id}`}
        />
      ))}
      {selected.length > 0 && (
        <IconButton
          ref={menuButton}
          icon={EllipsisVertical}
          label="خيارات"
          aria-haspopup="menu"
          onPress={() => menuButton.current && onMenu(menuButton.current)}
          iconClassName="text-primary-800"
          testID="selection-menu-button"
        />
      )}
    </View>
  );
}

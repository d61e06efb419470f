import EllipsisVertical from 'lucide-react-native/icons/ellipsis-vertical';
import X from 'lucide-react-native/icons/x';
import { View } from 'react-native';
import { Button, ButtonText } from '../../../components/Button';
import { IconButton } from '../../../components/IconButton';
import { ActionEntries } from '../../../components/layers/ActionsMenu';
import { ResponsiveMenu } from '../../../components/layers/ResponsiveMenu';
import type { ExplorerDocument } from '../ExplorerDocument';
import { type DocumentOperations, useDocumentActions } from './useDocumentActions';

/** Those that have a button of their own. */
const BUTTONS = ['share', 'download', 'delete'];

type Props = {
  selected: readonly ExplorerDocument[];
  areAllSelected: boolean;
  onSelectAll: () => void;
  onClear: () => void;
  onClose: () => void;
  operations: DocumentOperations;
};

/** Takes the toolbar's place while documents are being selected. */
export function SelectionBar({ selected, areAllSelected, onSelectAll, onClear, onClose, operations }: Props) {
  const actions = useDocumentActions(selected, operations);
  const others = actions.filter(({ id }) => !BUTTONS.includes(id));
  return (
    <View className="min-h-14 flex-row items-center bg-primary-100 px-1.5 py-1.5">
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
      {others.length > 0 && (
        <ResponsiveMenu
          trigger={(trigger) => (
            <IconButton icon={EllipsisVertical} label="خيارات" iconClassName="text-primary-800" {...trigger} />
          )}
        >
          <ActionEntries actions={others} testID="selection-menu" />
        </ResponsiveMenu>
      )}
    </View>
  );
}

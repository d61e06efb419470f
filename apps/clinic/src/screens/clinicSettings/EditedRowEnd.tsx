import Check from 'lucide-react-native/icons/check';
import Trash from 'lucide-react-native/icons/trash-2';
import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';

type Props = {
  /** The kind of row, for the buttons' test IDs. */
  what: string;
  /** Draws the delete button without a border. */
  isQuiet?: boolean;
  onDelete: () => void;
  onClose: () => void;
};

/** The buttons below the fields of a row that is edited within its list. */
export const EditedRowEnd = ({ what, isQuiet = false, onDelete, onClose }: Props) => (
  <View className="flex-row justify-between">
    <Button
      variant={isQuiet ? 'link' : 'outline'}
      action="negative"
      size="sm"
      onPress={onDelete}
      className={isQuiet ? 'px-0' : undefined}
      testID={`delete-${what}`}
    >
      <ButtonIcon as={Trash} />
      <ButtonText>حذف</ButtonText>
    </Button>
    <Button variant="outline" action="secondary" size="sm" onPress={onClose} testID={`close-${what}`}>
      <ButtonIcon as={Check} />
      <ButtonText>تم</ButtonText>
    </Button>
  </View>
);

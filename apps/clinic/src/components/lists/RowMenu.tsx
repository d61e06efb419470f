import Ellipsis from 'lucide-react-native/icons/ellipsis';
import { View } from 'react-native';
import type { IconComponent } from '../Icon';
import { IconButton } from '../IconButton';
import { ResponsiveMenu } from '../layers/ResponsiveMenu';

export type RowMenuEntry = {
  id: string;
  label: string;
  icon: IconComponent;
  /** Mirrors a drawing that shows a direction. */
  iconWrapperClassName?: string;
  isDestructive?: boolean;
  onPress: () => void;
};

type Props = { label: string; entries: readonly RowMenuEntry[]; testID?: string };

/** What can be done with a row of a list without opening it, at the row's far end. */
export const RowMenu = ({ label, entries, testID }: Props) => (
  <ResponsiveMenu
    label={label}
    placement="bottom right"
    offset={5}
    trigger={(trigger) => <IconButton icon={Ellipsis} label={label} look="row" testID={testID} {...trigger} />}
  >
    {({ Item, Icon, Label }) =>
      entries.map((entry) => (
        <Item
          key={entry.id}
          textValue={entry.label}
          isDestructive={entry.isDestructive}
          onPress={entry.onPress}
          testID={`row-menu-${entry.id}`}
        >
          <View className={entry.iconWrapperClassName}>
            <Icon as={entry.icon} />
          </View>
          <Label>{entry.label}</Label>
        </Item>
      ))
    }
  </ResponsiveMenu>
);

import Ellipsis from 'lucide-react-native/icons/ellipsis';
import EllipsisVertical from 'lucide-react-native/icons/ellipsis-vertical';
import { View } from 'react-native';
import type { IconComponent } from '../Icon';
import { IconButton } from '../IconButton';
import { ResponsiveMenu } from './ResponsiveMenu';

export type MenuAction = {
  id: string;
  label: string;
  icon: IconComponent;
  /** Mirrors a drawing that shows a direction. */
  iconWrapperClassName?: string;
  isDestructive?: boolean;
  onPress: () => void;
};

type Props = {
  /** At the far end of a row, or in the bar of a page. */
  place: 'row' | 'bar';
  actions: readonly MenuAction[];
  testID: string;
};

/** What else can be done with a record, behind a button. */
export const ActionsMenu = ({ place, actions, testID }: Props) => (
  <ResponsiveMenu
    placement={place === 'row' ? 'bottom right' : 'bottom'}
    offset={place === 'row' ? 5 : undefined}
    trigger={(trigger) => (
      <IconButton
        icon={place === 'row' ? Ellipsis : EllipsisVertical}
        label="خيارات"
        look={place === 'row' ? 'row' : 'outline'}
        testID={testID}
        {...trigger}
      />
    )}
  >
    {({ Item, Icon, Label }) =>
      actions.map(({ id, label, icon, iconWrapperClassName, isDestructive, onPress }) => (
        <Item key={id} textValue={label} isDestructive={isDestructive} onPress={onPress} testID={`${testID}-${id}`}>
          <View className={iconWrapperClassName}>
            <Icon as={icon} />
          </View>
          <Label>{label}</Label>
        </Item>
      ))
    }
  </ResponsiveMenu>
);

import Ellipsis from 'lucide-react-native/icons/ellipsis';
import EllipsisVertical from 'lucide-react-native/icons/ellipsis-vertical';
import type { ReactNode } from 'react';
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
  /** At the far end of a row, of a part of one, or in the bar of a page. */
  place: 'row' | 'part' | 'bar';
  actions: readonly MenuAction[];
  /** Above the entries: what the row has no room for. */
  children?: ReactNode;
  testID: string;
};

/** What else can be done with a record, behind a button. */
export const ActionsMenu = ({ place, actions, children, testID }: Props) => (
  <ResponsiveMenu
    placement={place === 'bar' ? 'bottom' : 'bottom right'}
    offset={place === 'bar' ? undefined : 5}
    trigger={(trigger) => (
      <IconButton
        icon={place === 'bar' ? EllipsisVertical : Ellipsis}
        label="خيارات"
        look={place === 'bar' ? 'outline' : 'row'}
        className={place === 'part' ? 'border-0' : undefined}
        testID={testID}
        {...trigger}
      />
    )}
  >
    {({ Item, Icon, Label }) => (
      <>
        {children}
        {actions.map(({ id, label, icon, iconWrapperClassName, isDestructive, onPress }) => (
          <Item key={id} textValue={label} isDestructive={isDestructive} onPress={onPress} testID={`${testID}-${id}`}>
            <View className={iconWrapperClassName}>
              <Icon as={icon} />
            </View>
            <Label>{label}</Label>
          </Item>
        ))}
      </>
    )}
  </ResponsiveMenu>
);

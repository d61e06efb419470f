import EllipsisVertical from 'lucide-react-native/icons/ellipsis-vertical';
import { View } from 'react-native';
import { IconButton } from '../../../components/IconButton';
import { ResponsiveMenu } from '../../../components/layers/ResponsiveMenu';
import { CollapsedActions } from '../../../components/tabs/CollapsedActions';
import type { CollapsingHeader } from '../../../components/tabs/headerCollapse';
import type { TreatmentAction } from './useTreatmentActions';

/** Those that the member may do. */
type Props = CollapsingHeader & { actions: readonly TreatmentAction[] };

/** The same in the page's bar, while the row itself is scrolled away. */
export const CollapsedTreatmentHeaderActions = ({ actions, ...collapse }: Props) =>
  actions.length > 0 && (
    <CollapsedActions {...collapse}>
      <ResponsiveMenu
        placement="bottom"
        onAction={(key) => actions.find(({ id }) => id === key)?.onPress()}
        trigger={(trigger) => (
          <IconButton
            look="outline"
            icon={EllipsisVertical}
            label="خيارات"
            testID="collapsed-treatment-menu"
            {...trigger}
          />
        )}
      >
        {({ Item, Icon, Label }) =>
          actions.map(({ id, label, icon, iconWrapperClassName }) => (
            <Item key={id} textValue={label} testID={`collapsed-treatment-${id}`}>
              <View className={iconWrapperClassName}>
                <Icon as={icon} />
              </View>
              <Label>{label}</Label>
            </Item>
          ))
        }
      </ResponsiveMenu>
    </CollapsedActions>
  );

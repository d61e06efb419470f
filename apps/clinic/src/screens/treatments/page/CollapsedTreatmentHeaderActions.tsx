import Ellipsis from 'lucide-react-native/icons/ellipsis';
import { View } from 'react-native';
import { Button, ButtonIcon } from '../../../components/Button';
import { ResponsiveMenu } from '../../../components/layers/ResponsiveMenu';
import { CollapsedActions } from '../../../components/tabs/CollapsedActions';
import type { CollapsingHeader } from '../../../components/tabs/headerCollapse';
import type { TreatmentAction } from './useTreatmentActions';

type Props = {
  /** Those that the member may do. */
  actions: readonly TreatmentAction[];
  collapse: CollapsingHeader;
};

/** The same in the page's bar, while the row itself is scrolled away. */
export const CollapsedTreatmentHeaderActions = ({ actions, collapse }: Props) =>
  actions.length > 0 && (
    <CollapsedActions {...collapse}>
      <ResponsiveMenu
        label="خيارات"
        placement="bottom"
        offset={5}
        onAction={(key) => actions.find(({ id }) => id === key)?.onPress()}
        trigger={(trigger) => (
          <Button
            variant="outline"
            action="secondary"
            aria-label="خيارات"
            testID="treatment-options"
            className="size-10 min-h-0 p-0"
            {...trigger}
          >
            <ButtonIcon as={Ellipsis} />
          </Button>
        )}
      >
        {({ Item, Icon, Label }) =>
          actions.map(({ id, label, icon, iconWrapperClassName }) => (
            <Item key={id} textValue={label} testID={`treatment-option-${id}`}>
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

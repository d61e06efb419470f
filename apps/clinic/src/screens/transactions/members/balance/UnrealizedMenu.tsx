import SlidersHorizontal from 'lucide-react-native/icons/sliders-horizontal';
import { IconButton } from '../../../../components/IconButton';
import { ResponsiveMenu } from '../../../../components/layers/ResponsiveMenu';
import { UNREALIZED_TOGGLE_LABEL } from '../memberTexts';

type Props = { isIncluded: boolean; onToggle: () => void; testID: string };

/** Chooses whether a member earns by the whole price, also by what the patient has not paid yet. */
export const UnrealizedMenu = ({ isIncluded, onToggle, testID }: Props) => (
  <ResponsiveMenu
    placement="bottom left"
    trigger={(trigger) => (
      <IconButton {...trigger} icon={SlidersHorizontal} label="خيارات" className="me-2" testID={testID} />
    )}
  >
    {({ Item, Label }) => (
      <Item key="include-unrealized" textValue={UNREALIZED_TOGGLE_LABEL} isChecked={isIncluded} onPress={onToggle}>
        <Label>{UNREALIZED_TOGGLE_LABEL}</Label>
      </Item>
    )}
  </ResponsiveMenu>
);

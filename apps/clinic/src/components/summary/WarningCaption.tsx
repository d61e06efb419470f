import TriangleAlert from 'lucide-react-native/icons/triangle-alert';
import { View } from 'react-native';
import { Icon, type IconComponent } from '../Icon';
import { ResponsiveTooltip, ResponsiveTooltipText, ResponsiveTooltipTriggerText } from '../layers/ResponsiveTooltip';

type Props = {
  title: string;
  /** The text beside the figure; by default, the title. */
  caption?: string;
  icon?: IconComponent;
  /** The explanation. */
  children: string;
  testID?: string;
};

/** Warns that a figure may be misunderstood, and explains why on demand. */
export const WarningCaption = ({ title, caption = title, icon = TriangleAlert, children, testID }: Props) => (
  <ResponsiveTooltip
    title={title}
    trigger={(props) => (
      <View testID={testID} className="flex-row items-center gap-1" {...props}>
        <Icon as={icon} className="size-3.5 text-warning-700" />
        <ResponsiveTooltipTriggerText className="shrink text-warning-700 text-xs">
          {caption}
        </ResponsiveTooltipTriggerText>
      </View>
    )}
  >
    <ResponsiveTooltipText>{children}</ResponsiveTooltipText>
  </ResponsiveTooltip>
);

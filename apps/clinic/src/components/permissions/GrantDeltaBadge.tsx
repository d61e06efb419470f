import Shield from 'lucide-react-native/icons/shield';
import { View } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';
import { Icon } from '../Icon';
import {
  ResponsiveTooltip,
  ResponsiveTooltipContent,
  ResponsiveTooltipText,
  ResponsiveTooltipTriggerText,
} from '../layers/ResponsiveTooltip';
import { Text } from '../Text';

type Props = {
  /** "+" or "−". */
  sign: string;
  /** How many they are, in words. */
  summary: string;
  title: string;
  items: readonly string[];
  colorClassName: string;
};

/** Says that somebody's permissions differ from those of their role, and which when asked. */
export const GrantDeltaBadge = ({ sign, summary, title, items, colorClassName }: Props) => (
  <ResponsiveTooltip
    title={title}
    size="xs"
    isPressedItself
    // Two stand one below the other on phones: a finger must not open the wrong one.
    className="min-h-11 justify-center"
    trigger={(props) => (
      <View className="flex-row flex-wrap items-center gap-1" {...props}>
        <Text className={mergeClasses('text-xs', colorClassName)}>{sign}</Text>
        <Icon as={Shield} className={mergeClasses('size-3.5', colorClassName)} />
        <ResponsiveTooltipTriggerText className={mergeClasses('shrink text-xs', colorClassName)}>
          {summary}
        </ResponsiveTooltipTriggerText>
      </View>
    )}
  >
    {({ mode }) => (
      <ResponsiveTooltipContent className="gap-1">
        {/* A layer has its title already. */}
        {mode === 'tooltip' && <ResponsiveTooltipText className="font-semibold">{title}</ResponsiveTooltipText>}
        {items.map((item) => (
          <ResponsiveTooltipText key={item}>{`• ${item}`}</ResponsiveTooltipText>
        ))}
      </ResponsiveTooltipContent>
    )}
  </ResponsiveTooltip>
);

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

/** A bubble can't be scrolled: it grows in width. */
const LINES_IN_BUBBLE = 16;

const columnsOf = (items: readonly string[], length: number) =>
  Array.from({ length: Math.ceil(items.length / length) }, (_, column) =>
    items.slice(column * length, (column + 1) * length),
  );

/** Says that somebody's permissions differ from those of their role, and which when asked. */
export const GrantDeltaBadge = ({ sign, summary, title, items, colorClassName }: Props) => (
  <ResponsiveTooltip
    title={title}
    size="xs"
    isPressedItself
    // Two stand one below the other on phones: a finger must not open the wrong one.
    className="min-h-11 justify-center"
    bubbleClassName="max-w-none"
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
        <View className="flex-row gap-6">
          {columnsOf(items, mode === 'tooltip' ? LINES_IN_BUBBLE : items.length).map((column) => (
            <View key={column[0]} className="shrink gap-1">
              {column.map((item) => (
                <ResponsiveTooltipText key={item}>{`• ${item}`}</ResponsiveTooltipText>
              ))}
            </View>
          ))}
        </View>
      </ResponsiveTooltipContent>
    )}
  </ResponsiveTooltip>
);

/*
 * Shows how a member's permissions differ from those of their roles, as a compact trigger with
 * counts that opens the full lists. Both kinds of difference are first brought into one array of
 * the same shape, and those without items are dropped. The trigger and the opened content then go
 * through that same array, so they agree in order and colour. The opened content is laid out by
 * `mode`: side by side and in columns in a tooltip, one below the other in a layer.
 */
import {
  type GrantDeltas,
  pluralizeExtraGrants,
  pluralizeRemovedDefaults,
} from '@quorvelane/domain/permissions/grantDeltas';
import Shield from 'lucide-react-native/icons/shield';
import { View } from 'react-native';
import { useLocale } from '#/library/locale/LocaleProvider';
import { mergeClasses } from '#/utils/mergeClasses';
import { Icon } from '../Icon';
import {
  ResponsiveTooltip,
  ResponsiveTooltipContent,
  ResponsiveTooltipText,
  ResponsiveTooltipTriggerText,
} from '../layers/ResponsiveTooltip';
import { Text } from '../Text';

/** A tooltip can't be scrolled: longer lists get further columns. */
const LINES_IN_BUBBLE = 16;

/**
 * Cuts the list into columns of at most `length` items, filled one after the other: 35 items with
 * a length of 16 give columns of 16, 16 and 3. `length` must be above zero, which holds for
 * `items.length` too, since kinds without items never get here. The first item of a column serves
 * as its key, so the items have to be distinct.
 */
const columnsOf = (items: readonly string[], length: number) =>
  Array.from({ length: Math.ceil(items.length / length) }, (_, column) =>
    items.slice(column * length, (column + 1) * length),
  );

/**
 * Shows how many permissions a member has beyond those of their roles, and how many they lack; a press lists them. Both
 * kinds are one control, since two below each other would be too close for fingers.
 */
export function GrantDeltaBadges({ deltas: { added, removed } }: { deltas: GrantDeltas }) {
  const { locale } = useLocale();
  // The order matters: additions come before removals, in the trigger as in the lists. A summary
  // is also made for a count of zero, but the filter drops it with its kind.
  const kinds = [
    {
      sign: '+',
      summary: pluralizeExtraGrants(added.length, locale),
      title: 'صلاحيات إضافية',
      items: added,
      color: 'text-success-700',
    },
    {
      sign: '−',
      summary: pluralizeRemovedDefaults(removed.length, locale),
      title: 'صلاحيات محذوفة',
      items: removed,
      color: 'text-warning-700',
    },
  ].filter(({ items }) => items.length > 0);
  // `second` is set only if there are both additions and removals. With removals alone, they are
  // `first` and give the tooltip its title; with neither, nothing is rendered.
  const [first, second] = kinds;
  if (!first) return null;
  return (
    <ResponsiveTooltip
      title={second ? 'صلاحيات إضافية ومحذوفة' : first.title}
      size="xs"
      isPressedItself
      bubbleClassName="max-w-none"
      trigger={(props) => (
        <View className="flex-row flex-wrap gap-x-4 gap-y-1" {...props}>
          {kinds.map(({ sign, summary, color }) => (
            <View key={sign} className="flex-row items-center gap-1">
              <Text className={mergeClasses('text-xs', color)}>{sign}</Text>
              <Icon as={Shield} className={mergeClasses('size-3.5', color)} />
              <ResponsiveTooltipTriggerText className={mergeClasses('shrink text-xs', color)}>
                {summary}
              </ResponsiveTooltipTriggerText>
            </View>
          ))}
        </View>
      )}
    >
      {({ mode }) => (
        <ResponsiveTooltipContent className={mode === 'tooltip' ? 'flex-row gap-6' : 'gap-4'}>
          {kinds.map(({ sign, title, items }) => (
            <View key={sign} className="gap-1">
              {/* In a layer, a single kind is named by the layer's title. */}
              {(mode === 'tooltip' || second) && (
                <ResponsiveTooltipText className="font-semibold">{title}</ResponsiveTooltipText>
              )}
              <View className="flex-row gap-6">
                {columnsOf(items, mode === 'tooltip' ? LINES_IN_BUBBLE : items.length).map((column) => (
                  <View key={column[0]} className="shrink gap-1">
                    {column.map((item) => (
                      <ResponsiveTooltipText key={item}>{`• ${item}`}</ResponsiveTooltipText>
                    ))}
                  </View>
                ))}
              </View>
            </View>
          ))}
        </ResponsiveTooltipContent>
      )}
    </ResponsiveTooltip>
  );
}

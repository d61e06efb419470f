import ChevronDown from 'lucide-react-native/icons/chevron-down';
import ChevronLeft from 'lucide-react-native/icons/chevron-left';
import { Pressable, View } from 'react-native';
import { Icon } from '#/components/Icon';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { TreatmentTeeth } from '#/records/treatments/TreatmentTeeth';
import type { ExplorerHeaderRow } from '../order/buildRows';

type Props = {
  group: ExplorerHeaderRow;
  onToggle: (groupKey: string) => void;
  /** A copy that lies over the list: screen readers and the Tab key know the heading itself. */
  isPinned?: boolean;
};

/** What some documents have in common. A press folds them away. */
export function GroupHeading({ group, onToggle, isPinned }: Props) {
  const { numberFormatter } = useLocale();
  const { groupKey, label, count, collapsed, toothIds } = group;
  return (
    <View role="heading" aria-level={3}>
      <Pressable
        role="button"
        aria-expanded={!collapsed}
        tabIndex={isPinned ? -1 : undefined}
        hitSlop={{ top: 4, bottom: 4 }}
        onPress={() => onToggle(groupKey)}
        testID={`document-group-${groupKey}`}
        className="h-9 flex-row items-center gap-2 bg-background-100 px-4 web:hover:bg-background-200 web:focus-visible:-outline-offset-2"
      >
        <Icon as={collapsed ? ChevronLeft : ChevronDown} className="size-4 text-typography-600" />
        {/* Teeth for which there is no room go to a second line, which nobody sees. */}
        <View className="h-9 min-w-0 flex-1 flex-row flex-wrap gap-x-3 overflow-hidden">
          <View className="h-9 max-w-full justify-center">
            <Text numberOfLines={1} className="font-semibold text-sm text-typography-700">
              {label}
            </Text>
          </View>
          {toothIds && (
            <View className="h-9 max-w-full justify-center">
              <TreatmentTeeth toothIdsArray={toothIds} />
            </View>
          )}
        </View>
        <Text className="text-sm text-typography-600">{numberFormatter.format(count)}</Text>
      </Pressable>
    </View>
  );
}

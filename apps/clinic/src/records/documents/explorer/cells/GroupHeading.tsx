import { View } from 'react-native';
import { FoldingHeading } from '#/components/lists/FoldingHeading';
import { Text } from '#/components/Text';
import { TreatmentTeeth } from '#/records/treatments/TreatmentTeeth';
import type { ExplorerHeaderRow } from '../order/buildRows';

type Props = {
  group: ExplorerHeaderRow;
  onToggle: (groupKey: string) => void;
  isPinned?: boolean;
};

/** The heading of a group of documents, which collapses and expands it. */
export function GroupHeading({ group, onToggle, isPinned }: Props) {
  const { groupKey, label, count, collapsed, toothIds } = group;
  return (
    <FoldingHeading
      isOpen={!collapsed}
      onToggle={() => onToggle(groupKey)}
      count={count}
      isPinned={isPinned}
      testID={`document-group-${groupKey}`}
    >
      {/* Teeth for which there is no room wrap to a second line, which is hidden. */}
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
    </FoldingHeading>
  );
}

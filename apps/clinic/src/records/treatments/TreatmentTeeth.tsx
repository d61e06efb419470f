import { View } from 'react-native';
import { Icon } from '#/components/Icon';
import { ToothIcon } from '../teeth/ToothIcon';
import { TreatmentTeethLabel } from './TreatmentTeethLabel';
import { type ToothIdsArray, useTreatmentToothIds } from './useTreatmentToothIds';

/** The teeth of a treatment in a list row, after a tooth icon. */
export const TreatmentTeeth = ({ toothIdsArray }: { toothIdsArray: ToothIdsArray }) =>
  useTreatmentToothIds(toothIdsArray).length > 0 && (
    <View className="max-w-full shrink-0 flex-row items-center gap-1">
      <Icon as={ToothIcon} className="size-3.5 text-typography-500" />
      <TreatmentTeethLabel
        toothIdsArray={toothIdsArray}
        size="xs"
        bold={false}
        hasTooltip={false}
        textClassName="text-typography-500"
      />
    </View>
  );

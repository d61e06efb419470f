import { View } from 'react-native';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { Text } from '#/components/Text';
import { mergeClasses } from '#/utils/mergeClasses';
import { NamesakeNumbers } from '../patients/namesakes/NamesakeNumbers';
import type { Namesake } from '../patients/namesakes/useNamesakes';
import { TreatmentTeethLabel } from '../treatments/TreatmentTeethLabel';
import type { ToothIdsArray } from '../treatments/useTreatmentToothIds';

/** Room for four lines: name, refusal or the patient's numbers, teeth, note. */
export const TREATMENT_OPTION_HEIGHT = 68;

type Props = {
  name: string | null | undefined;
  toothIds: ToothIdsArray;
  notes: string | null;
  isSelected: boolean;
  /** Why it can't be chosen. */
  refusal?: string | false;
  /** The treatment's patient, if others have the same name. */
  namesake?: Namesake;
};

/** A treatment in a picker's list, with details that tell it from similar ones. */
export const TreatmentOption = ({ name, toothIds, notes, isSelected, refusal, namesake }: Props) => (
  <View className="min-w-0 flex-1">
    <SensitiveText numberOfLines={1} className={mergeClasses('text-sm', isSelected && 'font-semibold')}>
      {name}
    </SensitiveText>
    {!refusal && namesake && <NamesakeNumbers {...namesake} />}
    {refusal && (
      <Text numberOfLines={1} className="text-warning-700 text-xs">
        {refusal}
      </Text>
    )}
    <TreatmentTeethLabel
      toothIdsArray={toothIds}
      size="xs"
      bold={false}
      textClassName={isSelected ? undefined : 'text-typography-500'}
    />
    {notes && (
      <SensitiveText numberOfLines={1} className="text-typography-500 text-xs">
        {notes}
      </SensitiveText>
    )}
  </View>
);

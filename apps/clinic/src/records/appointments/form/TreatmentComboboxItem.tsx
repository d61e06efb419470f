/*
 * Draws a treatment as an option of a picker: a dot in the colour of its type, then the service
 * with the searched words marked, its teeth and first day, and its note. The parts come straight
 * from the treatment, and those without a value are left out.
 */
import { View } from 'react-native';
import { SearchHighlightedText } from '#/components/HighlightedText';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { useGetAccessibleColors } from '#/components/useGetAccessibleColors';
import { useShortDate } from '#/library/locale/useShortDate';
import { getTreatmentTypeAccentColor } from '#/records/services/treatmentTypeHexColor';
import type { TreatmentItem } from '#/records/treatments/pickers/useTreatmentsList';
import { TreatmentTeeth } from '#/records/treatments/TreatmentTeeth';
import { mergeClasses } from '#/utils/mergeClasses';

/** Three lines: service, teeth with the day on which it began, and note. */
export const TREATMENT_ITEM_HEIGHT = 68;

/**
 * `searchTerm` only marks text, and `isSelected` only makes the name bolder: neither filters
 * anything. Name and note are cut after one line, because an option that wrapped would outgrow the
 * fixed height above.
 */
type Props = { treatment: TreatmentItem; searchTerm: string; isSelected: boolean };

/** One of the patient's treatments in the list of a picker. */
export function TreatmentComboboxItem({ treatment, searchTerm, isSelected }: Props) {
  // The colour follows the type of treatment, so treatments of the same type have the same dot.
  const color = getTreatmentTypeAccentColor(treatment.treatment_type_id, useGetAccessibleColors());
  const shortDate = useShortDate();
  // The date and the note are wrapped in `SensitiveText`, while the name of the service is not.
  const { starts_at, notes, tooth_ids } = treatment;
  return (
    <>
      <View className="size-2.5 rounded-full" style={{ backgroundColor: color }} />
      <View className="min-w-0 flex-1">
        <SearchHighlightedText
          text={treatment.textValue}
          searchTerm={searchTerm}
          numberOfLines={1}
          className={mergeClasses('text-sm', isSelected && 'font-semibold')}
        />
        <View className="flex-row items-center gap-3">
          <TreatmentTeeth toothIdsArray={tooth_ids} />
          {starts_at && <SensitiveText className="text-typography-500 text-xs">{shortDate(starts_at)}</SensitiveText>}
        </View>
        {notes && (
          <SensitiveText numberOfLines={1} className="text-typography-500 text-xs">
            {notes}
          </SensitiveText>
        )}
      </View>
    </>
  );
}

/*
 * Draws one patient as a checkable row in a filter list. The plain name always goes into the row,
 * and the marked version from a search is laid over it if there is one. For patients who share a
 * name, the numbers that tell them apart are shown below it and also added to the accessible
 * label. The row holds no state: a press hands its id to the parent, which decides what is
 * checked.
 */
import { View } from 'react-native';
import { SearchHighlightedText } from '#/components/HighlightedText';
import { FilterChoice } from '#/components/pills/FilterChoice';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { getFullName } from '#/utils/getFullName';
import { mergeClasses } from '#/utils/mergeClasses';
import { NamesakeNumbers } from '../namesakes/NamesakeNumbers';
import type { Namesake } from '../namesakes/useNamesakes';

type Props = {
  id: string;
  name: string;
  /** The searched columns, with their matches marked. */
  highlighted?: Readonly<Record<string, string>>;
  searchTerm?: string;
  /** Given if other patients have the same name. */
  namesake?: Namesake;
  isChecked: boolean;
  onToggle: (id: string) => void;
  testID?: string;
};

/** A patient to filter by. */
export function PatientCell({ id, name, highlighted, searchTerm = '', namesake, isChecked, onToggle, testID }: Props) {
  // A patient without a name still needs a visible text and an accessible label. With a namesake's
  // numbers the label reads "name، file number، phone", and missing parts are left out along with
  // their separators.
  const shownName = name || '(بدون اسم)';
  // The marked columns have the same keys as a patient's name columns, so the same helper joins
  // them. An empty result is turned into undefined below, so that it never counts as a highlighted
  // name.
  const marked = highlighted && getFullName(highlighted);
  return (
    <FilterChoice
      label={[shownName, namesake?.org_local_id, namesake?.phone_number].filter(Boolean).join('، ')}
      isChecked={isChecked}
      onToggle={() => onToggle(id)}
      testID={testID}
    >
      <View className={mergeClasses('min-w-0 flex-1', namesake && 'py-1')}>
        <SearchHighlightedText
          text={shownName}
          preHighlighted={marked || undefined}
          searchTerm={searchTerm}
          textComponent={SensitiveText}
          numberOfLines={1}
          className="text-sm"
        />
        {namesake && <NamesakeNumbers {...namesake} />}
      </View>
    </FilterChoice>
  );
}

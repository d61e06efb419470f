import { SearchHighlightedText } from '#/components/HighlightedText';
import { FilterChoice } from '#/components/pills/FilterChoice';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { getFullName } from '#/utils/getFullName';

type Props = {
  id: string;
  name: string;
  /** By column, with the matches in them marked. */
  highlighted?: Readonly<Record<string, string>>;
  searchTerm?: string;
  isChecked: boolean;
  onToggle: (id: string) => void;
  testID?: string;
};

/** A patient to filter by. */
export function PatientCell({ id, name, highlighted, searchTerm = '', isChecked, onToggle, testID }: Props) {
  const shownName = name || '(بدون اسم)';
  const marked = highlighted && getFullName(highlighted);
  return (
    <FilterChoice label={shownName} isChecked={isChecked} onToggle={() => onToggle(id)} testID={testID}>
      <SearchHighlightedText
        text={shownName}
        preHighlighted={marked || undefined}
        searchTerm={searchTerm}
        textComponent={SensitiveText}
        numberOfLines={1}
        className="min-w-0 shrink text-sm"
      />
    </FilterChoice>
  );
}

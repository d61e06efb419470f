/*
 * Renders a searchable checklist of services from options that the caller holds. Typed text goes
 * back to those options through onInputChange, and the same text highlights matches in the rows.
 * Ticking a row hands the parent a whole new list of ids; no selection is kept here.
 */
import CircleDashed from 'lucide-react-native/icons/circle-dashed';
import { SearchHighlightedText } from '#/components/HighlightedText';
import { Icon } from '#/components/Icon';
import { FilterChoice } from '#/components/pills/FilterChoice';
import { FilterChoices } from '#/components/pills/FilterChoices';
import { toggleId } from '#/components/pills/filterOptions';
import { TreatmentTypeDot } from './TreatmentTypeDot';
import { NO_TREATMENT_LABEL, type TreatmentTypeFilterOptions } from './useTreatmentTypeFilterOptions';

/**
 * Replaces an empty name too, since the options hook turns a missing name into an empty textValue.
 */
const UNNAMED = '(خدمة بدون اسم)';

export type TreatmentTypeChoicesProps = {
  options: TreatmentTypeFilterOptions;
  /** A null in the list stands for rows without a service. */
  selectedIds: readonly (string | null)[];
  onChange: (ids: (string | null)[]) => void;
  /** Also offers rows without a service. */
  showNullOption?: boolean;
  testID?: string;
};

/** The services to filter by, each with its colour. */
export default function TreatmentTypeChoices({
  options,
  selectedIds,
  onChange,
  showNullOption,
  testID,
}: TreatmentTypeChoicesProps) {
  const { items, inputValue, onInputChange, loadingState, error } = options;
  // Shaped like a service's item, so that one renderItem draws both. Its null key becomes 'none'
  // in list keys and test ids, as in 'services-pill-none'.
  const none = { key: null, textValue: NO_TREATMENT_LABEL };
  // The row without a service comes first, and only while the search is empty.
  return (
    <FilterChoices
      label="الخدمات"
      items={showNullOption && !inputValue ? [none, ...items] : items}
      keyOf={({ key }) => key ?? 'none'}
      search={{ text: inputValue, onChange: onInputChange, label: 'بحث في الخدمات' }}
      isLoading={loadingState === 'loading'}
      hasFailed={Boolean(error)}
      emptyTitle="لا توجد خدمات"
      testID={testID}
      renderItem={({ key, textValue }) => (
        <FilterChoice
          label={textValue || UNNAMED}
          isChecked={selectedIds.includes(key)}
          onToggle={() => onChange(toggleId(selectedIds, key))}
          testID={testID && `${testID}-${key ?? 'none'}`}
        >
          {key === null ? (
            <Icon as={CircleDashed} className="size-2.5 text-typography-500" />
          ) : (
            <TreatmentTypeDot treatmentTypeId={key} />
          )}
          <SearchHighlightedText
            text={textValue || UNNAMED}
            searchTerm={inputValue}
            numberOfLines={1}
            className="min-w-0 shrink text-sm"
          />
        </FilterChoice>
      )}
    />
  );
}

/*
 * Fills the generic list of filter choices with labels, each row a checkbox around a coloured
 * chip. The typed text and the items both come from `options`, so whoever supplies them does the
 * filtering; here the text is only shown in the field and passed to the chip. A toggle hands the
 * caller a new list of ids.
 */
import type { ReactNode } from 'react';
import { LabelChip } from '../LabelChip';
import { FilterChoice } from './FilterChoice';
import { FilterChoices } from './FilterChoices';
import { type FilterOptions, toggleId } from './filterOptions';

type LabelOption = { id: string; key: string; textValue: string; hex_color: string | null };

export type LabelChoicesProps = {
  options: FilterOptions<LabelOption>;
  /**
   * May hold ids that aren't among the current items, for example while a search hides them. A
   * toggle starts from this whole list, not from the visible rows.
   */
  selectedIds: readonly string[];
  onChange: (ids: string[]) => void;
  title: string;
  emptyTitle: string;
  emptySubtitle: string;
  searchAccessory?: ReactNode;
  testID?: string;
};

/** Labels to filter by, each in its colour. */
const LabelChoices = ({ options, selectedIds, onChange, title, testID, ...list }: LabelChoicesProps) => (
  <FilterChoices
    {...list}
    label={title}
    items={options.items}
    keyOf={({ id }) => id}
    search={{ text: options.inputValue, onChange: options.onInputChange, label: 'بحث في الوسوم' }}
    isLoading={options.loadingState === 'loading'}
    hasFailed={Boolean(options.error)}
    testID={testID}
    renderItem={({ id, textValue, hex_color }) => (
      <FilterChoice
        label={textValue}
        isChecked={selectedIds.includes(id)}
        onToggle={() => onChange(toggleId(selectedIds, id))}
        testID={testID && `${testID}-${id}`}
      >
        <LabelChip label={{ label: textValue, hex_color }} searchTerm={options.inputValue} className="shrink" />
      </FilterChoice>
    )}
  />
);

export default LabelChoices;

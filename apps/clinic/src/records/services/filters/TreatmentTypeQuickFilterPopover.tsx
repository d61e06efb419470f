/*
 * Joins a filter pill to the lazily loaded checklist that it opens. Both work on the caller's
 * options and selection: the pill sums the selection up or clears it, the checklist changes it.
 */
import ClipboardPlus from 'lucide-react-native/icons/clipboard-plus';
import type { ButtonSize } from '#/components/Button';
import { lazyContent } from '#/components/lazyPart';
import { useChosenText } from '#/components/pills/filterOptions';
import { QuickFilterPopover } from '#/components/pills/QuickFilterPopover';
import type { TreatmentTypeChoicesProps } from './TreatmentTypeChoices';
import { NO_TREATMENT_LABEL } from './useTreatmentTypeFilterOptions';

const TreatmentTypeChoices = lazyContent(() => import('./TreatmentTypeChoices'));

type Props = Omit<TreatmentTypeChoicesProps, 'testID'> & {
  size?: ButtonSize;
  openOnHover?: boolean;
  testIDPrefix?: string;
};

/** A pill that filters by services. */
export function TreatmentTypeQuickFilterPopover({
  size,
  openOnHover,
  testIDPrefix = 'services-pill',
  ...choices
}: Props) {
  const { options, selectedIds, onChange } = choices;
  // Null can be among the selected ids but has no entry in options.items, so one is added for the
  // pill's text.
  const chosen = useChosenText('الخدمة', selectedIds, {
    ...options,
    items: [{ key: null, textValue: NO_TREATMENT_LABEL }, ...options.items],
  });
  // Closing empties the search, because its text lives in the caller's options and would outlast
  // the popover.
  return (
    <QuickFilterPopover
      title="تصفية حسب الخدمة"
      icon={ClipboardPlus}
      {...chosen}
      size={size}
      openOnHover={openOnHover}
      testID={testIDPrefix}
      onClose={() => options.onInputChange('')}
      onClear={() => onChange([])}
    >
      <TreatmentTypeChoices {...choices} testID={testIDPrefix} />
    </QuickFilterPopover>
  );
}

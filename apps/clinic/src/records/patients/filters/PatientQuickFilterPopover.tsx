/*
 * Wraps the patient list in a pill that opens a popover. The pill shows how many patients are
 * selected, and clearing it passes an empty list to the same `onChange` that the checkboxes use.
 * The selection stays with the parent.
 */
import UserRound from 'lucide-react-native/icons/user-round';
import type { ButtonSize } from '#/components/Button';
import { lazyContent } from '#/components/lazyPart';
import { QuickFilterPopover } from '#/components/pills/QuickFilterPopover';
import { useLocale } from '#/library/locale/LocaleProvider';
import { formatSelectedPatientsLabel } from './formatSelectedPatientsLabel';
import type { PatientChoicesProps } from './PatientChoices';

/**
 * Imported dynamically, so that a screen showing the pill doesn't have to load the list and its
 * queries up front.
 */
const PatientChoices = lazyContent(() => import('./PatientChoices'));

type Props = Omit<PatientChoicesProps, 'selectedIds' | 'testID'> & {
  selectedIds: readonly string[] | null | undefined;
  size?: ButtonSize;
  openOnHover?: boolean;
  testIDPrefix?: string;
};

/** A pill that filters by patients. */
export function PatientQuickFilterPopover({
  selectedIds,
  size,
  openOnHover,
  testIDPrefix = 'patients-pill',
  ...choices
}: Props) {
  const { numberFormatter } = useLocale();
  // Null and undefined both mean that nobody is selected. From here on there is always an array,
  // which the label's count and the list need.
  const chosen = selectedIds ?? [];
  const isActive = chosen.length > 0;
  return (
    <QuickFilterPopover
      title="تصفية حسب المرضى"
      icon={UserRound}
      text={formatSelectedPatientsLabel(chosen.length, numberFormatter.format)}
      isActive={isActive}
      size={size}
      layerSize="md"
      openOnHover={openOnHover}
      testID={testIDPrefix}
      onClear={() => choices.onChange([])}
    >
      <PatientChoices {...choices} selectedIds={chosen} testID={testIDPrefix} />
    </QuickFilterPopover>
  );
}

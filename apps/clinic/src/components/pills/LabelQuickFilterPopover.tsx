/*
 * Puts a pill in front of the list of labels, whose code stays behind a dynamic import. The pill's
 * text and the list's check marks derive from the same ids, which the caller owns. Closing empties
 * the search text, and clearing reports an empty selection.
 */
import type { ButtonSize } from '../Button';
import type { IconComponent } from '../Icon';
import { lazyContent } from '../lazyPart';
import { useChosenText } from './filterOptions';
import type { LabelChoicesProps } from './LabelChoices';
import { QuickFilterPopover } from './QuickFilterPopover';

const LabelChoices = lazyContent(() => import('./LabelChoices'));

/**
 * The list's `testID` is left out, because pill and list both take theirs from `testIDPrefix`.
 */
type Props = Omit<LabelChoicesProps, 'testID'> & {
  /** The pill's text while nothing is chosen. */
  label: string;
  icon: IconComponent;
  size?: ButtonSize;
  openOnHover?: boolean;
  testIDPrefix?: string;
};

/** A pill that filters by labels of one kind. */
export function LabelQuickFilterPopover({ label, icon, size, openOnHover, testIDPrefix, ...choices }: Props) {
  const { options, selectedIds, onChange, title } = choices;
  const chosen = useChosenText(label, selectedIds, options);
  return (
    <QuickFilterPopover
      title={title}
      icon={icon}
      {...chosen}
      size={size}
      openOnHover={openOnHover}
      testID={testIDPrefix}
      onClose={() => options.onInputChange('')}
      onClear={() => onChange([])}
    >
      <LabelChoices {...choices} testID={testIDPrefix} />
    </QuickFilterPopover>
  );
}

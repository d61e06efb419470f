import ArrowUpDown from 'lucide-react-native/icons/arrow-up-down';
import { getSortMenuEntries, resolveSort, sortKeyDirection } from '#/library/lists/sorting/sortSelections';
import { useTracking } from '#/library/tracking/useTracking';
import { mergeClasses } from '#/utils/mergeClasses';
import type { ButtonSize } from '../Button';
import type { Placement } from '../layers/popups.types';
import { useIsTouch } from '../viewport';
import { ChoiceMenu } from './ChoiceMenu';

type Props<Key extends string> = {
  options: readonly Key[];
  labels: Readonly<Record<Key, string>>;
  /** What was chosen: a key, or "auto" for the list's own order. */
  selection: string;
  /** The order in force. */
  sort: Key;
  onSelectionChange: (key: string) => void;
  testID?: string;
  accessibilityLabel?: string;
  autoLabel?: string;
  placement?: Placement;
  size?: ButtonSize;
  triggerClassName?: string;
  isLabelHidden?: boolean;
  isDisabled?: boolean;
  /** The list's name in usage events; without it none are sent. */
  trackAs?: string;
};

/** Shows the order of a list, with a menu of the others. */
export function SortMenu<Key extends string>({
  options,
  labels,
  selection,
  sort,
  onSelectionChange,
  accessibilityLabel = 'ترتيب القائمة',
  autoLabel,
  size = 'sm',
  triggerClassName,
  isLabelHidden,
  trackAs,
  ...menu
}: Props<Key>) {
  const { trackEvent } = useTracking();
  const isTouch = useIsTouch();
  const choose = (key: string) => {
    if (trackAs && key !== selection) {
      trackEvent('list:sorted', {
        list: trackAs,
        sortKey: key,
        direction: sortKeyDirection(resolveSort(options, key)),
      });
    }
    onSelectionChange(key);
  };
  return (
    <ChoiceMenu
      {...menu}
      variant="link"
      size={size}
      // High enough for fingers, which would otherwise hit the rows below.
      className={mergeClasses(isTouch && 'min-h-11', triggerClassName)}
      label={accessibilityLabel}
      icon={ArrowUpDown}
      current={labels[sort]}
      isCurrentHidden={isLabelHidden}
      entries={getSortMenuEntries({ options, getLabel: (key) => labels[key], autoLabel })}
      chosen={selection}
      onChoose={choose}
    />
  );
}

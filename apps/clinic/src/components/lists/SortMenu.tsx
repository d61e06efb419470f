import ArrowUpDown from 'lucide-react-native/icons/arrow-up-down';
import ChevronDown from 'lucide-react-native/icons/chevron-down';
import { getSortMenuEntries, resolveSort, sortKeyDirection } from '../../library/lists/sorting/sortSelections';
import { useTracking } from '../../library/tracking/useTracking';
import { mergeClasses } from '../../utils/mergeClasses';
import { Button, ButtonIcon, type ButtonSize, ButtonText } from '../Button';
import type { Placement } from '../layers/popups.types';
import { ResponsiveMenu } from '../layers/ResponsiveMenu';
import { useIsTouch } from '../viewport';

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

/** Shows in which order a list stands, and offers the others. */
export function SortMenu<Key extends string>({
  options,
  labels,
  selection,
  sort,
  onSelectionChange,
  testID,
  accessibilityLabel = 'ترتيب القائمة',
  autoLabel,
  placement = 'bottom left',
  size = 'sm',
  triggerClassName,
  isLabelHidden = false,
  isDisabled = false,
  trackAs,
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
    <ResponsiveMenu
      label={accessibilityLabel}
      placement={placement}
      onAction={choose}
      trigger={(props) => (
        <Button
          {...props}
          variant="link"
          action="secondary"
          size={size}
          isDisabled={isDisabled}
          // The rows below it would take a finger that lands beside its words.
          className={mergeClasses(isTouch && 'min-h-11', triggerClassName)}
          aria-label={`${accessibilityLabel}: ${labels[sort]}`}
          testID={testID}
        >
          <ButtonIcon as={ArrowUpDown} />
          {!isLabelHidden && <ButtonText numberOfLines={1}>{labels[sort]}</ButtonText>}
          {!isLabelHidden && <ButtonIcon as={ChevronDown} />}
        </Button>
      )}
    >
      {({ Item, Label }) =>
        getSortMenuEntries({ options, getLabel: (key) => labels[key], autoLabel }).map(({ key, label }) => (
          <Item key={key} isChecked={key === selection} textValue={label}>
            <Label>{label}</Label>
          </Item>
        ))
      }
    </ResponsiveMenu>
  );
}

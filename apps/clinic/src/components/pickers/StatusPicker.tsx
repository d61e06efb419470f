import ChevronDown from 'lucide-react-native/icons/chevron-down';
import ChevronUp from 'lucide-react-native/icons/chevron-up';
import { Pressable, View } from 'react-native';
import { Badge, type BadgeSize, type BadgeTone } from '../Badge';
import { Icon, type IconComponent } from '../Icon';
import { useLabelInRow } from '../rowName';
import type { RenderItem } from './OptionRow';
import { Select } from './Select';

/** A status with the text and look of its badge. */
export type StatusItem<Status extends string> = {
  key: Status;
  textValue: string;
  icon: IconComponent;
  tone: BadgeTone;
};

export type StatusPickerProps<Status extends string> = {
  /** An unknown status, or none, counts as the first of `items`. */
  status: string | null;
  /** The member may not change the status. */
  readOnly: boolean;
  onStatusChange: (status: Status) => void;
  size?: BadgeSize;
  /** Where the row has no room for the words, only the icon is shown. */
  canShrink?: boolean;
};

type Props<Status extends string> = StatusPickerProps<Status> & {
  /** What screen readers tell before the status. */
  label: string;
  items: readonly [StatusItem<Status>, ...StatusItem<Status>[]];
  testID: string;
};

const renderItem: RenderItem = (item, { defaultRender, ...state }) => (
  <>
    <Icon as={item.icon as IconComponent} className="size-5 text-typography-600" />
    {defaultRender(item, state)}
  </>
);

/** The badge of a status, which opens a menu to change it. */
export function StatusPicker<Status extends string>({
  label,
  items,
  status,
  readOnly,
  onStatusChange,
  size,
  canShrink = false,
  testID,
}: Props<Status>) {
  const selected = items.find(({ key }) => key === status) ?? items[0];
  const spoken = useLabelInRow(`${label}: ${selected.textValue}`);
  const look = canShrink ? 'min-w-0 shrink flex-row' : undefined;
  const draw = (end?: IconComponent) => (
    <Badge icon={selected.icon} tone={selected.tone} size={size} end={end} canShrink={canShrink}>
      {selected.textValue}
    </Badge>
  );
  if (readOnly) {
    // Presses go through to the row around it.
    return (
      <View aria-disabled pointerEvents="none" className={look}>
        {draw()}
      </View>
    );
  }
  return (
    <Select
      label={label}
      items={items}
      selectedKey={selected}
      searchable="never"
      clearable={false}
      onSelectionChange={(item) => item && item.key !== status && onStatusChange(item.key as Status)}
      renderTrigger={(trigger, { isOpen }) => (
        <Pressable {...trigger} role="button" aria-label={spoken} hitSlop={10} testID={testID} className={look}>
          {draw(isOpen ? ChevronUp : ChevronDown)}
        </Pressable>
      )}
    >
      {renderItem}
    </Select>
  );
}

import ChevronDown from 'lucide-react-native/icons/chevron-down';
import ChevronUp from 'lucide-react-native/icons/chevron-up';
import { Pressable, View } from 'react-native';
import { Badge, type BadgeSize, type BadgeTone } from '../Badge';
import { Icon, type IconComponent } from '../Icon';
import { useLabelInRow } from '../rowName';
import type { RenderItem } from './OptionRow';
import { Select } from './Select';

/** What the badge of a status looks like, and what it says. */
export type StatusItem<Status extends string> = {
  key: Status;
  textValue: string;
  icon: IconComponent;
  tone: BadgeTone;
};

export type StatusPickerProps<Status extends string> = {
  /** One that is not among those to choose from, or none, counts as the first. */
  status: string | null;
  /** Where the member may not change it. */
  readOnly: boolean;
  onStatusChange: (status: Status) => void;
  size?: BadgeSize;
  /** In a row that has too little room for its words, it is its icon alone. */
  canShrink?: boolean;
};

type Props<Status extends string> = StatusPickerProps<Status> & {
  /** Spoken before the status. */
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

/** How far something is, and the way to say that it has come further. */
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
    // A part of what it stands in, and pressed with it.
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

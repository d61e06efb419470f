import CalendarClock from 'lucide-react-native/icons/calendar-clock';
import Check from 'lucide-react-native/icons/check';
import ChevronDown from 'lucide-react-native/icons/chevron-down';
import ChevronUp from 'lucide-react-native/icons/chevron-up';
import CircleDot from 'lucide-react-native/icons/circle-dot';
import { Pressable, View } from 'react-native';
import { Badge, type BadgeSize, type BadgeTone } from '../../../components/Badge';
import { Icon, type IconComponent } from '../../../components/Icon';
import type { RenderItem } from '../../../components/pickers/OptionRow';
import { Select } from '../../../components/pickers/Select';
import { TREATMENT_STATUS_LABELS, type TreatmentStatus } from './treatmentStatus';

const looks: Readonly<Record<TreatmentStatus, { icon: IconComponent; tone: BadgeTone }>> = {
  ongoing: { icon: CircleDot, tone: 'info' },
  upcoming: { icon: CalendarClock, tone: 'neutral' },
  done: { icon: Check, tone: 'finished' },
};
const itemOf = <Key extends TreatmentStatus>(key: Key) => ({ key, textValue: TREATMENT_STATUS_LABELS[key] });
const items = [itemOf('ongoing'), itemOf('upcoming'), itemOf('done')] as const;

const renderItem: RenderItem = (item, { defaultRender, ...state }) => (
  <>
    <Icon as={looks[item.key as TreatmentStatus].icon} className="size-5 text-typography-600" />
    {defaultRender(item, state)}
  </>
);

const LABEL = 'حالة المعالجة';

type Props = {
  status: TreatmentStatus;
  /** Where the member may not edit the treatment. */
  readOnly: boolean;
  onStatusChange: (status: TreatmentStatus) => void;
  size?: BadgeSize;
};

/** How far a treatment is, and the way to say that it has come further. */
export function TreatmentStatusPicker({ status, readOnly, onStatusChange, size }: Props) {
  const selected = items.find(({ key }) => key === status) ?? items[0];
  const draw = (end?: IconComponent) => (
    <Badge {...looks[selected.key]} size={size} end={end}>
      {selected.textValue}
    </Badge>
  );
  if (readOnly) return <View aria-disabled>{draw()}</View>;
  return (
    <Select
      label={LABEL}
      items={items}
      selectedKey={selected}
      searchable="never"
      clearable={false}
      onSelectionChange={(item) => item && onStatusChange(item.key as TreatmentStatus)}
      renderTrigger={(trigger, { isOpen }) => (
        <Pressable
          {...trigger}
          role="button"
          aria-label={`${LABEL}: ${selected.textValue}`}
          hitSlop={10}
          testID="treatment-status"
        >
          {draw(isOpen ? ChevronUp : ChevronDown)}
        </Pressable>
      )}
    >
      {renderItem}
    </Select>
  );
}

/*
 * Adapts the general `StatusPicker` to treatments by fixing its label, items and test id. The
 * caller's props are spread first, so they cannot replace these.
 */
import CalendarClock from 'lucide-react-native/icons/calendar-clock';
import Check from 'lucide-react-native/icons/check';
import CircleDot from 'lucide-react-native/icons/circle-dot';
import { StatusPicker, type StatusPickerProps } from '#/components/pickers/StatusPicker';
import { TREATMENT_STATUS_LABELS, type TreatmentStatus } from './treatmentStatus';

/**
 * The type parameter keeps the literal key: `textOf('done')` has the key type 'done', not the
 * union of the statuses.
 */
const textOf = <Key extends TreatmentStatus>(key: Key) => ({ key, textValue: TREATMENT_STATUS_LABELS[key] });

/** Shows the status of a treatment and lets the user change it. */
export const TreatmentStatusPicker = (props: StatusPickerProps<TreatmentStatus>) => (
  <StatusPicker
    {...props}
    label="حالة المعالجة"
    items={[
      { ...textOf('ongoing'), icon: CircleDot, tone: 'info' },
      { ...textOf('upcoming'), icon: CalendarClock, tone: 'neutral' },
      { ...textOf('done'), icon: Check, tone: 'finished' },
    ]}
    testID="treatment-status"
  />
);

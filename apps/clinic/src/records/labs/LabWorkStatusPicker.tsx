/*
 * Joins each lab work status with its icon and tone, once when the module loads, and hands the
 * result to the general `StatusPicker`. The caller's props are spread first, so the label, items
 * and test ID set here win.
 */
import { type StatusItem, StatusPicker, type StatusPickerProps } from '#/components/pickers/StatusPicker';
import { LAB_WORK_STATUS_ITEMS, type LabWorkStatus } from './labWorkStatus';
import { STATUS_ICON_MAP, STATUS_TONE_MAP } from './labWorkStatusLooks';

const lookOf = (item: { key: LabWorkStatus; textValue: string }): StatusItem<LabWorkStatus> => ({
  ...item,
  icon: STATUS_ICON_MAP[item.key],
  tone: STATUS_TONE_MAP[item.key],
});
/**
 * Split into first and rest so that the type still says there is at least one item; a plain `map`
 * would lose that.
 */
const [first, ...others] = LAB_WORK_STATUS_ITEMS;
const items = [lookOf(first), ...others.map(lookOf)] as const;

/** Shows and changes the status of lab work. */
export const LabWorkStatusPicker = (props: StatusPickerProps<LabWorkStatus>) => (
  <StatusPicker {...props} label="حالة العمل المخبري" items={items} testID="lab-work-status" />
);

import type { Enum } from '@quorvelane/domain/enums';

export type LabWorkStatus = Enum<'lab_work_item_status'>;

/** The statuses of lab work in their usual order. Any status may follow any other. */
export const LAB_WORK_STATUS_ITEMS = [
  { key: 'to_be_sent_to_lab', textValue: 'بانتظار الإرسال للمخبر' },
  { key: 'sent_to_lab', textValue: 'أُرسل إلى المخبر' },
  { key: 'received_by_lab', textValue: 'استلمه المخبر' },
  { key: 'under_work_by_lab', textValue: 'قيد العمل في المخبر' },
  { key: 'completed', textValue: 'منتهٍ' },
] as const satisfies readonly { key: LabWorkStatus; textValue: string }[];

/** The text of a status. One that only newer versions know is shown as it is stored. */
export const labWorkStatusText = (status: string) =>
  LAB_WORK_STATUS_ITEMS.find(({ key }) => key === status)?.textValue ?? status;

import type { Enum } from '@quorvelane/domain/enums';

export type LabWorkStatus = Enum<'lab_work_item_status'>;

/** The way of a piece of work, from the clinic to the lab and back. Any step may follow any other. */
export const LAB_WORK_STATUS_ITEMS = [
  { key: 'to_be_sent_to_lab', textValue: 'بانتظار الإرسال للمخبر' },
  { key: 'sent_to_lab', textValue: 'أُرسل إلى المخبر' },
  { key: 'received_by_lab', textValue: 'استلمه المخبر' },
  { key: 'under_work_by_lab', textValue: 'قيد العمل في المخبر' },
  { key: 'completed', textValue: 'منتهٍ' },
] as const satisfies readonly { key: LabWorkStatus; textValue: string }[];

/** One that a later version may add has no words yet. */
export const labWorkStatusText = (status: string) =>
  LAB_WORK_STATUS_ITEMS.find(({ key }) => key === status)?.textValue ?? status;

import { BAN_REASON_LABELS, type BanReason } from '@quorvelane/superadmin-db/bans';

/** The reasons to choose from, for a radio group. */
export const banReasonOptions = (prefix: string) =>
  (Object.keys(BAN_REASON_LABELS) as BanReason[]).map((value) => ({
    value,
    label: BAN_REASON_LABELS[value],
    testID: `${prefix}-${value.replaceAll('_', '-')}`,
  }));

/*
 * Gives each wallet kind its Arabic label, and the Record type rejects a missing one.
 */
import type { Enum } from '@quorvelane/domain/enums';

export const WALLET_KIND_TEXTS: Readonly<Record<Enum<'wallet_kind'>, string>> = {
  bank_account: 'حساب بنكي',
  cash_box: 'صندوق نقدي',
  digital: 'محفظة إلكترونية',
  other: 'أخرى',
};

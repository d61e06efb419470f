/*
 * Builds the Arabic names of payments and the phrases that count their items. The details label
 * wraps the item count, so both always use the same plural forms.
 */
import type { Enum } from '@quorvelane/domain/enums';
import { parseRoles } from '@quorvelane/domain/permissions';
import { sayCount } from '#/utils/sayCount';

/** The titles of payment groups. Those of payouts depend on the member's role, see `memberPayoutLabel`. */
export const PAYMENT_GROUP_TITLES: Readonly<Record<Exclude<Enum<'payment_group_kind'>, 'member_payout'>, string>> = {
  patient_payment: 'دفعة من مريض',
  lab_payment: 'دفعة لمخبر',
  credit_settlement: 'تسديد معالجات من رصيد المريض',
  credit_conversion: 'تحويل إلى رصيد المريض',
  wallet_transfer: 'تحويل بين محفظتين',
};

/**
 * Any role list without "doctor", including null, gives the general title for a member.
 */
export const memberPayoutLabel = (roles: string | null): string =>
  parseRoles(roles).includes('doctor') ? 'دفعة لطبيب' : 'دفعة لعضو';

/**
 * The forms for one and two carry no numeral, since the noun itself says the number; the others
 * follow it, as in "3 بنود" and "11 بندًا".
 */
const ITEMS = { one: 'بند واحد', two: 'بندان', few: 'بنود', many: 'بندًا', other: 'بند' };

export const formatPaymentItemsCount = (count: number, format?: (count: number) => string): string =>
  sayCount(count, ITEMS, format);

export const formatPaymentDetailsLabel = (count: number, format?: (count: number) => string): string =>
  `تفصيل الدفعة (${formatPaymentItemsCount(count, format)})`;

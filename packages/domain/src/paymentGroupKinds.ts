import type { Enum } from './enums.ts';
import type { TransactionKind } from './transactionKinds.ts';

export type PaymentGroupKind = Enum<'payment_group_kind'>;

type KindOfPayment = {
  /** Who pays or is paid; the clinic itself where money only moves between its wallets. */
  whose: 'patient' | 'member' | 'lab' | 'clinic';
  /** The kinds of its rows. */
  consistsOf: readonly TransactionKind[];
  /** Whether it only moves money that was received earlier. Then each row keeps a date of its own. */
  isOfCredit: boolean;
};

/** All that the application and the server know of each kind of payment that consists of several transactions. */
const KINDS: Readonly<Record<PaymentGroupKind, KindOfPayment>> = {
  patient_payment: {
    whose: 'patient',
    consistsOf: ['paid_by_patient_to_organization', 'paid_by_patient_as_credit'],
    isOfCredit: false,
  },
  member_payout: {
    whose: 'member',
    consistsOf: ['paid_by_organization_to_organization_member'],
    isOfCredit: false,
  },
  lab_payment: { whose: 'lab', consistsOf: ['paid_by_organization_as_expense'], isOfCredit: false },
  credit_settlement: { whose: 'patient', consistsOf: ['patient_credit_applied_to_treatment'], isOfCredit: true },
  credit_conversion: { whose: 'patient', consistsOf: ['paid_by_patient_as_credit'], isOfCredit: true },
  wallet_transfer: {
    whose: 'clinic',
    consistsOf: ['transferred_out_of_wallet', 'transferred_into_wallet'],
    isOfCredit: false,
  },
};

/** Undefined for a kind that only newer versions know. */
export const kindOfPayment = (kind: string | null | undefined): KindOfPayment | undefined =>
  kind && Object.hasOwn(KINDS, kind) ? KINDS[kind as PaymentGroupKind] : undefined;

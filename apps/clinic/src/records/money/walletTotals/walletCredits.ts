import type { ClinicDatabase } from '@quorvelane/domain/tables';
import {
  BALANCE_ADJUSTMENT_KINDS,
  MEMBER_PAYMENT_KINDS,
  ORG_EXPENSE_KINDS,
  PATIENT_CREDIT_DEPOSIT_KINDS,
  PATIENT_CREDIT_WITHDRAWAL_KINDS,
  type TransactionKind,
  WALLET_TRANSFER_KINDS,
} from '@quorvelane/domain/transactionKinds';
import type { Kysely } from 'kysely';

const ALWAYS_COUNTED: readonly TransactionKind[] = [
  'paid_by_patient_to_organization',
  ...ORG_EXPENSE_KINDS,
  ...MEMBER_PAYMENT_KINDS,
  ...BALANCE_ADJUSTMENT_KINDS,
  ...WALLET_TRANSFER_KINDS,
];

// A patient's credit enters the wallet only once: when it is deposited, or when it is used.
export const WALLET_TOTAL_KINDS_CREDITS_EXCLUDED = [...ALWAYS_COUNTED, ...PATIENT_CREDIT_WITHDRAWAL_KINDS];
export const WALLET_TOTAL_KINDS_CREDITS_INCLUDED = [...ALWAYS_COUNTED, ...PATIENT_CREDIT_DEPOSIT_KINDS];

export const walletTotalKinds = (includeCredits: boolean): readonly TransactionKind[] =>
  includeCredits ? WALLET_TOTAL_KINDS_CREDITS_INCLUDED : WALLET_TOTAL_KINDS_CREDITS_EXCLUDED;

/** Clinics created before this date keep excluding credits by default, so that their totals do not change. */
export const WALLET_CREDITS_INCLUDED_BY_DEFAULT_FROM = new Date('2026-10-16T00:00:00Z');

/** The clinic's stored choice; null if it has made none. */
export const parseStoredIncludeCredits = (stored: number | null | undefined): boolean | null =>
  stored == null ? null : !!stored;

export const resolveIncludeCredits = (chosen: boolean | null, clinicCreatedAt: string | null): boolean =>
  chosen ?? (clinicCreatedAt !== null && new Date(clinicCreatedAt) >= WALLET_CREDITS_INCLUDED_BY_DEFAULT_FROM);

export const createBuildWalletIncludeCreditsQuery = (organizationId: string) => (db: Kysely<ClinicDatabase>) =>
  db
    .selectFrom('organizations')
    .leftJoin('organization_preferences', 'organization_preferences.organization_id', 'organizations.id')
    .where('organizations.id', '=', organizationId)
    .select(['organizations.created_at', 'organization_preferences.wallet_include_credits']);

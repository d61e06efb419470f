import type { ClinicDatabase } from '@quorvelane/domain/tables';
import {
  ALL_KNOWN_TRANSACTION_KINDS,
  PATIENT_CREDIT_DEPOSIT_KINDS,
  PATIENT_CREDIT_WITHDRAWAL_KINDS,
  type TransactionKind,
} from '@quorvelane/domain/transactionKinds';
import type { Kysely } from 'kysely';

const allKindsBut = (excluded: readonly TransactionKind[]) =>
  ALL_KNOWN_TRANSACTION_KINDS.filter((kind) => !excluded.includes(kind));

// A patient's credit enters the wallet only once: when it is deposited, or when it is used.
export const WALLET_TOTAL_KINDS_CREDITS_EXCLUDED = allKindsBut(PATIENT_CREDIT_DEPOSIT_KINDS);
export const WALLET_TOTAL_KINDS_CREDITS_INCLUDED = allKindsBut(PATIENT_CREDIT_WITHDRAWAL_KINDS);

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

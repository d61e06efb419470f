import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import type { DbHelpers } from '#/library/data/dbHelpers';
import { findPayableShares } from './findPayableShares';

/**
 * The treatments for which a member can be paid in a currency, even before the patient has paid; `keptTreatmentId`
 * always.
 */
export const createBuildTransactionsPaidToMemberQuery =
  (memberId: string, currency: string, keptTreatmentId: string | null) =>
  (db: Kysely<ClinicDatabase>, _dialect: 'sqlite3', _dbHelpers: DbHelpers, filterText = '') =>
    findPayableShares(db, { memberId, currency, includeUnrealized: true, keptTreatmentId, filterText });

import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { HANDED_OVER_KINDS, LEAST_AMOUNT } from '@quorvelane/domain/transactionKinds';
import { type Kysely, sql } from 'kysely';
import { among } from '#/library/data/among';
import { rememberBuilders } from '#/library/data/rememberBuilders';
import { askedAmountSql } from '#/records/money/treatmentPaymentSql';
import { namesakeNumberExpr } from '#/records/patients/namesakes/namesakeSql';
import { treatmentServiceNameExpr } from '#/records/services/treatmentTypeNames';

/** Payments that patients have promised a clinic and still owe it: first those without a due date, then by that date. */
export const createBuildDuePaymentsQuery = rememberBuilders(
  (organizationId: string) => (db: Kysely<ClinicDatabase>) =>
    db
      .selectFrom('transactions')
      .leftJoin('treatments', 'treatments.id', 'transactions.treatment_id')
      .leftJoin('treatment_types', 'treatment_types.id', 'treatments.treatment_type_id')
      .leftJoin('patient_profiles', 'patient_profiles.id', 'treatments.patient_profile_id')
      .select([
        'transactions.id',
        askedAmountSql.as('amount'),
        'transactions.currency',
        'transactions.created_at',
        'transactions.paid_at',
        'transactions.due_at',
        'transactions.treatment_id',
        'treatment_types.id as treatment_type_id',
        treatmentServiceNameExpr().as('treatment_type_name'),
        'patient_profiles.first_name',
        'patient_profiles.last_name',
        namesakeNumberExpr.as('patient_number'),
      ])
      .where('transactions.paid_at', 'is', null)
      .where(sql<boolean>`transactions.kind in ${among(HANDED_OVER_KINDS)}`)
      .where('transactions.organization_id', '=', organizationId)
      .where(sql<boolean>`${askedAmountSql} >= ${sql.lit(LEAST_AMOUNT)}`)
      .orderBy('transactions.due_at')
      .orderBy('transactions.created_at', 'desc'),
);

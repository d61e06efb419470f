/*
 * Counts and prices the treatments that began in a period, whether or not anything was paid for
 * them. Both exported functions take their parameters first and return a function that builds the
 * query on a given database. They share `startedTreatments`, so their counts rest on the same
 * treatments.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, sql } from 'kysely';
import { amountInCurrencySql } from '../../../records/money/convertedAmountSql';
import {
  treatmentTypeCustomizationsByOrg,
  treatmentTypeNameExpr,
  treatmentTypeTranslationsByType,
} from '../../../records/services/treatmentTypeNames';
import {
  getTreatmentStatusQueryBoundary,
  type TreatmentStatus,
  treatmentStatusesPredicate,
} from '../../../records/treatments/status/treatmentStatus';
import { type Bound, isWithin } from './moneyOfPeriod';

/**
 * A treatment belongs to the clinic through its patient, so one whose patient isn't found drops
 * out.
 */
const startedTreatments = (db: Kysely<ClinicDatabase>, organizationId: string, start: Bound, end: Bound) =>
  db
    .selectFrom('treatments')
    .innerJoin('patient_profiles', 'patient_profiles.id', 'treatments.patient_profile_id')
    .where(sql.ref('patient_profiles.organization_id'), '=', organizationId)
    .where(isWithin('treatments.starts_at', start, end));

/**
 * The default `boundary` is taken when the outer function is called. Building again from the same
 * returned function keeps that moment; a new call takes a new one.
 */
export const createBuildTreatmentStatsQuery =
  (
    organizationId: string,
    currency: string,
    start: Bound,
    end: Bound,
    boundary: string = getTreatmentStatusQueryBoundary(),
  ) =>
  (db: Kysely<ClinicDatabase>) => {
    // Adds up the predicate as 1 or 0, with null as 0: 1, 0 and null give 1. The sum itself is
    // null only when no treatment began.
    const countOf = (status: TreatmentStatus) =>
      sql<number | null>`sum(coalesce(${treatmentStatusesPredicate([status], boundary)}, 0))`;
    // A null conversion counts as 0, in the average too: 300 and null average 150.
    const price = sql`coalesce(${amountInCurrencySql('treatments', sql.val(currency))}, 0)`;
    return startedTreatments(db, organizationId, start, end).select([
      sql<number>`count(*)`.as('total_count'),
      countOf('upcoming').as('upcoming_count'),
      countOf('ongoing').as('ongoing_count'),
      countOf('done').as('done_count'),
      sql<number | null>`sum(${price})`.as('total_amount'),
      sql<number | null>`avg(${price})`.as('avg_amount'),
    ]);
  };

/**
 * Left joins keep treatments without a type, which form one group with a null id. The joined
 * subqueries must give at most one row for each type, since `count(*)` would count a treatment
 * again for every further row.
 */
export const createBuildMostPerformedTreatmentTypesQuery =
  (organizationId: string, start: Bound, end: Bound, limit = 8) =>
  (db: Kysely<ClinicDatabase>) =>
    startedTreatments(db, organizationId, start, end)
      .leftJoin('treatment_types', 'treatment_types.id', 'treatments.treatment_type_id')
      .leftJoin(
        treatmentTypeCustomizationsByOrg(db, { organizationId, withCategory: true }),
        'treatment_type_organization_customizations.treatment_type_id',
        'treatment_types.id',
      )
      .leftJoin(
        treatmentTypeTranslationsByType(db, { locale: null }),
        'treatment_types_translations.treatment_type_id',
        'treatment_types.id',
      )
      .leftJoin(
        'treatment_type_categories',
        'treatment_type_categories.id',
        'treatment_type_organization_customizations.category_id',
      )
      .groupBy('treatments.treatment_type_id')
      .select([
        'treatments.treatment_type_id',
        treatmentTypeNameExpr().as('treatment_type_name'),
        'treatment_type_categories.name as category_name',
        sql<number>`count(*)`.as('treatment_count'),
      ])
      .orderBy('treatment_count', 'desc')
      .limit(limit);

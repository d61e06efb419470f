/*
 * Builds the paged query for a lab's work in two stages. The first picks and orders bare ids by
 * lab, filters and search; the second, given to completedList, joins and computes the columns for
 * the ids shown. When there is a search, exactFirst then ranks the work of the patient named in it
 * above the other matches. Both stages must sort by the same three keys, or the rows of a page
 * would not follow the order in which their ids were picked.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, sql } from 'kysely';
import type { RowOf } from '#/library/data/LiveQuery';
import { completedList } from '#/library/lists/paging/completedList';
import { exactFirst } from '#/library/lists/paging/exactFirst';
import { labWorkItems } from '#/records/labs/labAccount/labWorkItems';
import type { LabWorkItemsFilters } from '#/records/labs/labAccount/labWorkItemsFilters';
import { labPaidPerItem } from '#/records/money/labPaidPerItem';
import { namesakeNumberExpr } from '#/records/patients/namesakes/namesakeSql';
import { patientsCalled } from '#/records/patients/patientsLike';
import { treatmentServiceNameExpr } from '#/records/services/treatmentTypeNames';
import { treatmentToothIdsExpr } from '#/records/treatments/treatmentToothIdsExpr';
import { findLabWork } from './findLabWork';

/**
 * Derived from the selected columns, so adding or renaming one below changes what the row and the
 * export can read.
 */
export type LabWorkItem = RowOf<typeof createBuildLabWorkItemsQuery>;

/** The tables that the list depends on, whatever its filters. */
export const LAB_WORK_ITEMS_TABLES = [
  'lab_work_items',
  'transactions',
  'transaction_other_currency_amounts',
  'treatments',
  'treatment_tooth_associations',
  'treatment_type_organization_customizations',
  'patient_profiles',
] as const;

type Options = {
  labId: string;
  /**
   * Used only by the search, to look up services by name; the list itself is narrowed by labId and
   * the filters.
   */
  organizationId: string;
  country?: string | null;
  filters?: LabWorkItemsFilters;
  searchText?: string;
};

/**
 * Yields 0 or 1, so an ascending sort puts completed work last. With "=" a null status would give
 * null, which SQLite sorts before 0.
 */
const isFinished = sql`lab_work_items.status is 'completed'`;

/**
 * The work of a lab, the latest first; completed work comes after all other. In a search, that of the very patient who
 * was typed stands on top.
 */
export const createBuildLabWorkItemsQuery =
  ({ labId, organizationId, country, filters = {}, searchText = '' }: Options) =>
  (db: Kysely<ClinicDatabase>) => {
    // First the ids alone: payments are added up only for the rows of a page, unless a filter needs them.
    let ids = labWorkItems(db, labId, filters).select('lab_work_items.id');
    const isFound = findLabWork(db, { organizationId, country, searchText });
    if (isFound) ids = ids.where(isFound);
    // The id settles ties between equal creation times; without it, rows could repeat or go
    // missing between pages.
    ids = ids.orderBy(isFinished).orderBy('lab_work_items.created_at', 'desc').orderBy('lab_work_items.id');

    // An "in" condition keeps no order, hence the second sort. The left join keeps work whose
    // patient row is absent, with null names. A null amount counts as 0 in what remains: with 60
    // paid, the result is -60. Rounding to 4 decimals removes floating-point residue from the
    // subtraction.
    const list = completedList(ids, (shown) =>
      db
        .selectFrom('lab_work_items')
        .innerJoin('treatments', 'treatments.id', 'lab_work_items.treatment_id')
        .leftJoin('patient_profiles', 'patient_profiles.id', 'treatments.patient_profile_id')
        .where('lab_work_items.id', 'in', shown)
        .select([
          'lab_work_items.id',
          'lab_work_items.name',
          'lab_work_items.status',
          'lab_work_items.notes',
          'lab_work_items.amount',
          'lab_work_items.currency',
          'lab_work_items.created_at',
          'lab_work_items.treatment_id',
          'treatments.assigned_organization_member_id',
          'treatments.treatment_type_id',
          treatmentServiceNameExpr().as('treatment_type_name'),
          treatmentToothIdsExpr().as('tooth_ids_array'),
          'patient_profiles.first_name as patient_first_name',
          'patient_profiles.last_name as patient_last_name',
          'patient_profiles.archived_at as patient_archived_at',
          namesakeNumberExpr.as('patient_number'),
          labPaidPerItem().as('paid'),
          // Below 0 when the lab was paid too much.
          sql<number>`round(coalesce(lab_work_items.amount, 0) - ${labPaidPerItem()}, 4)`.as('remaining'),
        ])
        .orderBy(isFinished)
        .orderBy('lab_work_items.created_at', 'desc')
        .orderBy('lab_work_items.id'),
    );
    // Matches the patient's name as typed, which is narrower than the search condition: work that
    // merely mentions the name in a note is found too, but isn't ranked first.
    const isOfCalled = sql<boolean>`treatments.patient_profile_id in ${patientsCalled(searchText, country)}`;
    return isFound ? exactFirst(list, isOfCalled) : list;
  };

/*
 * Builds the query for a clinic's list of treatments in two steps. An inner query on the
 * treatments table alone applies the filters, the search and the clinic, and yields only ordered
 * ids. An outer query then reads the full rows for the ids that it is handed, adding the patient's
 * columns. Both take their order from the same table of sort terms. When there is a search,
 * treatments of patients whose name was typed are put first.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, type RawBuilder, sql } from 'kysely';
import type { DbHelpers } from '#/library/data/dbHelpers';
import { completedList } from '#/library/lists/paging/completedList';
import { exactFirst } from '#/library/lists/paging/exactFirst';
import { namesakeNumberExpr } from '#/records/patients/namesakes/namesakeSql';
import { patientsCalled } from '#/records/patients/patientsLike';
import { exclusiveEndOfLocalDate } from '#/utils/exclusiveEndOfLocalDate';
import { getTreatmentStatusBoundary, treatmentStatusesPredicate } from '../status/treatmentStatus';
import {
  TREATMENT_DOCTOR,
  TREATMENT_ID,
  TREATMENT_PATIENT,
  TREATMENT_SERVICE,
  TREATMENT_START,
} from './treatmentOrderColumns';
import { type TreatmentViewer, treatmentRows } from './treatmentRows';
import { hasAnyTooth, type TreatmentSearch, treatmentSearchPredicate } from './treatmentSearchPredicate';
import type { TreatmentSortKey } from './treatmentSorts';
import type { TreatmentsFilters } from './treatmentsFilters';

type Condition = RawBuilder<boolean>;

const valueIn = (value: RawBuilder<unknown>, items: readonly unknown[]): Condition =>
  sql`${value} in (${sql.join(items)})`;

/**
 * Returns a list of one condition or none, to be spread into the others. Null and an empty list
 * both mean that the filter is off, so the conditions never get an empty list of values.
 */
const given = <Item>(items: readonly Item[] | null, toCondition: (items: readonly Item[]) => Condition) =>
  items?.length ? [toCondition(items)] : [];

/** The conditions of the filters. A treatment has to match any of the values of each filter. */
const conditionsOf = (filters: TreatmentsFilters): Condition[] => [
  ...given(filters.patientProfileIds, (ids) => valueIn(TREATMENT_PATIENT, ids)),
  ...given(filters.assignedDoctorIds, (ids) => {
    const isTheirs = valueIn(TREATMENT_DOCTOR, ids);
    // In SQL, "in" never matches null, even if null is among the values, so treatments without a
    // doctor need their own test. With "samer" and null chosen, both his treatments and the
    // unassigned ones match.
    return ids.includes(null) ? sql`(${isTheirs} or ${TREATMENT_DOCTOR} is null)` : isTheirs;
  }),
  ...given(filters.treatmentTypeIds, (ids) => valueIn(TREATMENT_SERVICE, ids)),
  ...given(filters.treatmentStatuses, (statuses) => treatmentStatusesPredicate(statuses, getTreatmentStatusBoundary())),
  ...(filters.startDate ? [sql<boolean>`${TREATMENT_START} >= ${filters.startDate}`] : []),
  ...(filters.endDate ? [sql<boolean>`${TREATMENT_START} < ${exclusiveEndOfLocalDate(filters.endDate)}`] : []),
  ...given(filters.involvedTeeth, hasAnyTooth),
  ...given(
    filters.treatmentLabelIds,
    (ids) => sql`${TREATMENT_ID} in (
      select treatment_id from treatment_label_associations where treatment_label_id in (${sql.join(ids)}))`,
  ),
  ...given(
    filters.patientLabelIds,
    (ids) => sql`${TREATMENT_PATIENT} in (
      select patient_profile_id from patient_profile_label_associations
      where patient_profile_label_id in (${sql.join(ids)}))`,
  ),
];

type Term = readonly [value: RawBuilder<unknown>, direction: 'asc' | 'desc'];

/**
 * Each order below ends with the id, so that rows with equal dates keep a fixed order and pages
 * neither repeat nor skip them.
 */
const created = sql.ref('treatments.created_at');

/** The order of each sort. Planned treatments have no start and come last in both directions. */
const ORDERS: Readonly<Record<TreatmentSortKey, readonly Term[]>> = {
  recentlyAdded: [
    [created, 'desc'],
    [TREATMENT_ID, 'desc'],
  ],
  oldestAdded: [
    [created, 'asc'],
    [TREATMENT_ID, 'asc'],
  ],
  recentlyStarted: [
    [TREATMENT_START, 'desc'],
    [created, 'desc'],
    [TREATMENT_ID, 'desc'],
  ],
  oldestStarted: [
    [sql`${TREATMENT_START} is null`, 'asc'],
    [TREATMENT_START, 'asc'],
    [created, 'asc'],
    [TREATMENT_ID, 'asc'],
  ],
  recentlyUpdated: [
    [sql.ref('treatments.updated_at'), 'desc'],
    [TREATMENT_ID, 'desc'],
  ],
};

/**
 * The tooth numbering is left out because it is taken from the viewer.
 */
type Options = Omit<TreatmentSearch, 'toothNumbering'> & {
  filters: TreatmentsFilters;
  sort: TreatmentSortKey;
  viewer: TreatmentViewer;
};

/** All tables that the query reads with any filter. */
export const CLINIC_TREATMENTS_TABLES = [
  'treatments',
  'treatment_tooth_associations',
  'treatment_label_associations',
  'treatment_labels',
  'treatment_type_organization_customizations',
  'patient_profiles',
  'patient_profile_label_associations',
  'transactions',
  'transaction_other_currency_amounts',
] as const;

/** The clinic's treatments that match the filters and the search, with all that a row shows. */
export const createBuildClinicTreatmentsQuery =
  ({ filters, sort, viewer, ...search }: Options) =>
  (db: Kysely<ClinicDatabase>, _dialect: 'sqlite3', dbHelpers: DbHelpers) => {
    const { organizationId } = search;
    // Empty when there is nothing to search for; it is then left out of the conditions, and the
    // list keeps its plain order.
    const found = treatmentSearchPredicate(db, { ...search, toothNumbering: viewer.toothNumbering });
    // Excludes other clinics' patients, because a device has few of them, if any.
    const isOfClinic = sql<boolean>`${TREATMENT_PATIENT} not in (
      select id from patient_profiles where organization_id is not ${organizationId})`;

    let ids = db.selectFrom('treatments').select(TREATMENT_ID.as('id'));
    // Successive where calls are joined with "and", so a treatment has to pass all of the
    // conditions.
    for (const condition of [...conditionsOf(filters), ...(found ? [found] : []), isOfClinic])
      ids = ids.where(condition);
    for (const [value, direction] of ORDERS[sort]) ids = ids.orderBy(value, direction);

    // The callback receives the ids to show and builds the query that reads their full rows.
    const list = completedList(ids, (shown) => {
      // The clinic is compared again here, directly on the joined patient. The exclusion above
      // only rejects patients known to be of other clinics, so it alone does not prove that a
      // patient belongs to this one.
      let rows = treatmentRows(db, viewer, dbHelpers)
        .select([
          'treatments.patient_profile_id',
          'patient_profiles.first_name as patient_first_name',
          'patient_profiles.last_name as patient_last_name',
          'patient_profiles.archived_at as patient_archived_at',
          namesakeNumberExpr.as('patient_number'),
        ])
        .where('treatments.id', 'in', shown)
        .where('patient_profiles.organization_id', '=', organizationId);
      // Repeats the order, because "in" selects rows by id without keeping the order of the ids.
      for (const [value, direction] of ORDERS[sort]) rows = rows.orderBy(value, direction);
      return rows;
    });
    // Tests the patient alone, so a match in a note or a service name does not move a treatment to
    // the front.
    const isOfCalled = sql<boolean>`treatments.patient_profile_id in ${patientsCalled(search.searchText, search.country)}`;
    return found ? exactFirst(list, isOfCalled) : list;
  };

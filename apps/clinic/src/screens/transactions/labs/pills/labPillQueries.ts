import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { ORG_EXPENSE_KINDS } from '@quorvelane/domain/transactionKinds';
import type { Kysely } from 'kysely';
import { nameOrder } from '#/library/data/nameOrder';
import { transactionDisplayCurrencySql } from '#/records/money/convertedAmountSql';
import type { LabTab } from '../labPage';

type Db = Kysely<ClinicDatabase>;

const workOf = (db: Db, labId: string) => db.selectFrom('lab_work_items').where('lab_work_items.lab_id', '=', labId);

/** The currencies of a lab's work or, for the tab of payments, those in which the lab was paid. */
export const createBuildLabUsedCurrenciesQuery = (labId: string, tab: LabTab) => (db: Db) =>
  tab === 'work-items'
    ? workOf(db, labId).select('lab_work_items.currency').distinct()
    : workOf(db, labId)
        .innerJoin('transactions', 'transactions.lab_work_item_id', 'lab_work_items.id')
        .where('transactions.kind', 'in', ORG_EXPENSE_KINDS)
        .select(transactionDisplayCurrencySql.as('currency'))
        .distinct();

/** The names of all work that a lab has made. */
export const createBuildLabServiceNamesQuery = (labId: string) => (db: Db) =>
  workOf(db, labId)
    .where('lab_work_items.name', '!=', '')
    .select('lab_work_items.name')
    .distinct()
    .orderBy(nameOrder('lab_work_items.name'));

/** The doctors for whose treatments a lab has worked. */
export const createBuildLabDoctorsQuery = (labId: string) => (db: Db) =>
  workOf(db, labId)
    .innerJoin('treatments', 'treatments.id', 'lab_work_items.treatment_id')
    .innerJoin('user_organization_associations as member', 'member.id', 'treatments.assigned_organization_member_id')
    .leftJoin('user_profiles as profile', 'profile.user_id', 'member.user_id')
    .select(['member.id', 'member.user_id', 'profile.first_name', 'profile.last_name'])
    .distinct()
    .orderBy('profile.first_name');

import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { LEAST_AMOUNT } from '@quorvelane/domain/transactionKinds';
import { expressionBuilder, type Kysely, sql } from 'kysely';
import type { DbHelpers } from '../../../../library/data/dbHelpers';
import { completedList } from '../../../../library/lists/paging/completedList';
import { memberCommissions } from '../../../../records/money/memberShare/memberCommissionSql';
import { treatmentServiceNameExpr } from '../../../../records/services/treatmentTypeNames';
import { treatmentLists } from '../../../../records/treatments/list/treatmentLists';
import { readsBill, type TreatmentViewer } from '../../../../records/treatments/list/treatmentRows';
import type { PayablesOptions } from '../../accounts/quickPayment/payables';

type Options = PayablesOptions & {
  memberId: string;
  organizationId: string;
  /** Whether the member earns by the whole price, paid or not. */
  includeUnrealized: boolean;
  viewer: TreatmentViewer;
};

const remaining = sql<number>`commission.member_share - commission.paid_to_member`;

/** The treatments of which a member is still owed a share, the latest first. */
export const createBuildMemberPayableTreatmentsQuery =
  ({ memberId, organizationId, includeUnrealized, viewer, currency, preselectedId = null, ids }: Options) =>
  (db: Kysely<ClinicDatabase>, _dialect: 'sqlite3', dbHelpers: DbHelpers) => {
    const isAsked = sql<boolean>`treatments.assigned_organization_member_id = ${memberId} and ${readsBill(viewer)}
      ${ids ? sql`and treatments.id in (${sql.join(ids)})` : sql``}`;
    const commissions = memberCommissions(db, isAsked, { includeUnrealized, payeeMemberId: memberId });
    const orders = [
      [sql`treatments.id is ${preselectedId}`, 'desc'],
      [sql`treatments.currency is ${currency}`, 'desc'],
      [sql`treatments.created_at`, 'desc'],
      [sql`treatments.id`, 'asc'],
    ] as const;

    let owed = db
      .selectFrom(commissions.as('commission'))
      .innerJoin('treatments', 'treatments.id', 'commission.treatment_id')
      .innerJoin('patient_profiles', 'patient_profiles.id', 'treatments.patient_profile_id')
      .where('patient_profiles.organization_id', '=', organizationId)
      .where(remaining, '>=', LEAST_AMOUNT)
      .select(['treatments.id', 'member_share', 'paid_to_member', remaining.as('remaining_amount')]);
    for (const [value, direction] of orders) owed = owed.orderBy(value, direction);

    return completedList(owed, (shown) => {
      let rows = db
        .selectFrom('treatments')
        .innerJoin(shown.as('shown'), 'shown.id', 'treatments.id')
        .innerJoin('patient_profiles', 'patient_profiles.id', 'treatments.patient_profile_id')
        .select([
          'treatments.id',
          'treatments.id as key',
          'treatments.currency',
          'treatments.notes',
          'treatments.starts_at',
          'treatments.created_at',
          'treatments.assigned_organization_member_id',
          'patient_profiles.first_name as patient_first_name',
          'patient_profiles.last_name as patient_last_name',
          treatmentServiceNameExpr().as('treatment_type_name'),
          treatmentLists(expressionBuilder(), dbHelpers).tooth_ids.as('tooth_ids_array'),
          'shown.member_share as progress_total',
          'shown.paid_to_member as progress_paid',
          'shown.remaining_amount',
        ]);
      for (const [value, direction] of orders) rows = rows.orderBy(value, direction);
      return rows;
    });
  };

import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, sql } from 'kysely';
import { findPayableShares } from '#/records/payments/payout/findPayableShares';
import { readsBill, type TreatmentViewer } from '#/records/treatments/list/treatmentRows';
import type { PayablesOptions } from '#/screens/transactions/accounts/quickPayment/payables';

type Options = PayablesOptions & {
  memberId: string;
  organizationId: string;
  /** Whether the share is based on the whole price, also on what the patient has not paid yet. */
  includeUnrealized: boolean;
  viewer: TreatmentViewer;
};

/** The treatments of which a member is still owed a share, without those whose money the viewer may not read. */
export const createBuildMemberPayableTreatmentsQuery =
  ({ memberId, organizationId, includeUnrealized, viewer, currency, preselectedId = null, ids }: Options) =>
  (db: Kysely<ClinicDatabase>) =>
    findPayableShares(db, {
      memberId,
      includeUnrealized,
      where: sql`${readsBill(viewer)} and ${ids ? sql`treatments.id in (${sql.join(ids)})` : sql`true`}
        and exists (select 1 from patient_profiles
          where id = treatments.patient_profile_id and organization_id = ${organizationId})`,
      orderBy: [sql`treatments.id is not ${preselectedId}`, sql`treatments.currency is not ${currency}`],
    });

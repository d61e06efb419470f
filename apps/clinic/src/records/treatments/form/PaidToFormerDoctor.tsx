/*
 * Reads with a live query what a doctor was paid for a treatment, and renders it as one line of
 * small text. The component builds the query from its two ids, and turns the resulting row into an
 * amount text and a name. Without a row or an amount it renders nothing.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { MEMBER_PAYMENT_KINDS } from '@quorvelane/domain/transactionKinds';
import { type Kysely, sql } from 'kysely';
import { useMemo } from 'react';
import { useAmountsText } from '#/components/money/useAmountsText';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { useLiveQuery } from '#/library/data/liveQueries';
import { paidForTreatmentSql } from '#/records/money/treatmentPaymentSql';
import { getFullName } from '#/utils/getFullName';

/**
 * Both joins are left joins, so the treatment's row survives when the doctor's membership or
 * profile is not found; the name is then null and the text falls back to a general wording.
 */
const createBuildPaidToDoctorQuery = (treatmentId: string, doctorId: string) => (db: Kysely<ClinicDatabase>) =>
  db
    .selectFrom('treatments')
    .leftJoin('user_organization_associations as doctor', (join) => join.on('doctor.id', '=', doctorId))
    .leftJoin('user_profiles', 'user_profiles.user_id', 'doctor.user_id')
    .where('treatments.id', '=', treatmentId)
    .select([
      'treatments.currency',
      'user_profiles.first_name',
      'user_profiles.last_name',
      paidForTreatmentSql(MEMBER_PAYMENT_KINDS, {
        where: sql`payment.payee_organization_association_id = ${doctorId}`,
      }).as('amount'),
    ]);

/**
 * Shown once another doctor is chosen for a treatment: what its former one was paid for it. That stays in the former
 * doctor's account, without the share that it was paid for.
 */
export function PaidToFormerDoctor({ treatmentId, doctorId }: { treatmentId: string; doctorId: string }) {
  // Keeps the same function between renders until one of the ids changes.
  const build = useMemo(() => createBuildPaidToDoctorQuery(treatmentId, doctorId), [treatmentId, doctorId]);
  const [paid] = useLiveQuery(build, 'treatment-form:paid-to-doctor').data ?? [];
  // The hook has to run on every render, so it comes before the early return and is given an empty
  // list while there is no row.
  const amount = useAmountsText()(paid ? [paid] : []);
  if (!paid || !amount) return null;
  return (
    <SensitiveText className="text-typography-500 text-xs">
      {`دُفع إلى ${getFullName(paid) || 'الطبيب السابق'} ${amount} عن هذه المعالجة، وسيُخصم ذلك من المستحقات الأخرى.`}
    </SensitiveText>
  );
}

import { ORG_EXPENSE_KINDS, PATIENT_PAYMENT_KINDS, type TransactionKind } from '@quorvelane/domain/transactionKinds';
import { type RawBuilder, sql } from 'kysely';
import { among } from '#/library/data/among';

/** The charge date: `start`, or the date of the first payment if that is earlier. */
const chargeDateSql = (
  start: RawBuilder<string>,
  paidFor: 'treatment_id' | 'lab_work_item_id',
  id: string,
  kinds: readonly TransactionKind[],
): RawBuilder<string> =>
  sql`(coalesce(min(${start}, (select min(advance.paid_at) from transactions as advance
    where ${sql.ref(`advance.${paidFor}`)} = ${sql.ref(id)} and advance.kind in ${among(kinds)})), ${start}))`;

/** When a row of `treatments` counts as charged. */
export const treatmentChargeDateSql = chargeDateSql(
  sql`coalesce(treatments.starts_at, treatments.created_at)`,
  'treatment_id',
  'treatments.id',
  PATIENT_PAYMENT_KINDS,
);

/** When a row of `lab_work_items` counts as charged. */
export const labWorkItemChargeDateSql = chargeDateSql(
  sql`lab_work_items.created_at`,
  'lab_work_item_id',
  'lab_work_items.id',
  ORG_EXPENSE_KINDS,
);

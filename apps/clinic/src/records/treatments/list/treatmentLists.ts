/*
 * Subqueries that collect what belongs to a treatment into one JSON column each, so that the outer
 * query keeps one row per treatment. They refer to `treatments.id` of the enclosing query, which
 * must therefore have that table in scope under its own name. For other currencies, the row with
 * the latest `updated_at` of each currency counts.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type ExpressionBuilder, sql } from 'kysely';
import type { DbHelpers } from '#/library/data/dbHelpers';

type Treatment = ExpressionBuilder<ClinicDatabase, 'treatments'>;

/** Subqueries for a treatment's distinct labels, as JSON text. */
export const treatmentLabels = (row: Treatment, { jsonArrayFrom }: DbHelpers) => {
  // The inner join leaves out links whose label no longer exists. Kysely's builders are immutable,
  // so both selections below can start from this one.
  const labels = row
    .selectFrom('treatment_label_associations as link')
    .innerJoin('treatment_labels as label', 'label.id', 'link.treatment_label_id')
    .whereRef('link.treatment_id', '=', 'treatments.id');
  // Both are distinct, since the same label may be linked to a treatment twice. A treatment
  // without labels gives an empty JSON array, not null.
  return {
    labels: jsonArrayFrom(labels.select(['label.id', 'label.label', 'label.hex_color']).distinct()).$castTo<string>(),
    label_ids: sql<string>`(${labels.select(sql`json_group_array(distinct label.id)`.as('ids'))})`,
  };
};

/** A subquery for the treatment's price in the clinic's other currencies, as JSON text. */
export const latestOtherCurrencyAmounts = (row: Treatment, { jsonArrayFrom }: DbHelpers) =>
  jsonArrayFrom(
    row
      .selectFrom('treatment_other_currency_amounts as other')
      .whereRef('other.treatment_id', '=', 'treatments.id')
      .where('other.updated_at', '=', (of) =>
        of
          .selectFrom('treatment_other_currency_amounts as same')
          .whereRef('same.treatment_id', '=', 'other.treatment_id')
          .whereRef('same.currency', '=', 'other.currency')
          .select(({ fn }) => fn.max('same.updated_at').as('latest')),
      )
      .select(['other.currency', 'other.amount']),
  ).$castTo<string>();

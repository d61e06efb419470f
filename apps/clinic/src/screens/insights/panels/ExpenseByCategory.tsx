/*
 * Shows the clinic's expenses as a ring, by category or by service as `expenseBreakdownMode` says.
 * Both lists come with the figures, so switching only picks the other one.
 */
import { useValue } from '@legendapp/state/react';
import { useChartColors } from '#/components/charts/useChartColors';
import { useFirstParts } from '#/components/charts/useFirstParts';
import { DentalProthesis } from '#/records/labs/DentalProthesis';
import { LAB_EXPENSE_GROUP_ID } from '../figures/figures';
import { useInsightsFigures } from '../figures/useInsightsFigures';
import { insightsOptions } from '../insightsOptions';
import { MoneyShares } from './MoneyShares';

/** What the clinic spent, and on what. */
export function ExpenseByCategory() {
  const { expenseByCategory, expenseByTreatmentType, currency } = useInsightsFigures();
  const isByCategory = useValue(insightsOptions.expenseBreakdownMode) === 'category';
  const colorOf = useChartColors();
  const rows = isByCategory ? expenseByCategory : expenseByTreatmentType;
  // Groups that have a colour of their own take none of the chart's.
  let taken = 0;
  // `||` evaluates `taken++` only for a row without its own colour. Of three rows where only the
  // first has one, the others get `colorOf(0)` and `colorOf(1)`; the row's index would skip the
  // chart's first colour.
  const parts = rows.map(({ group_id, group_name, hex_color, total_expenses }) => ({
    name: group_name,
    value: total_expenses ?? 0,
    color: hex_color || colorOf(taken++),
    icon: group_id === LAB_EXPENSE_GROUP_ID ? DentalProthesis : undefined,
  }));
  // The name passed here is that of the part into which the smaller groups are merged.
  return <MoneyShares currency={currency} shares={useFirstParts(parts, isByCategory ? 'فئات أخرى' : 'خدمات أخرى')} />;
}

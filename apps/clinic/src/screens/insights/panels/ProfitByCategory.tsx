/*
 * Shows the clinic's profit from treatments as a ring, by category or by service as
 * `profitByCategoryMode` says. Both kinds of rows are first brought to the same name and value, so
 * that the steps after that needn't know which was chosen.
 */
import { useValue } from '@legendapp/state/react';
import { useChartColors } from '#/components/charts/useChartColors';
import { useFirstParts } from '#/components/charts/useFirstParts';
import { useInsightsFigures } from '../figures/useInsightsFigures';
import { insightsOptions } from '../insightsOptions';
import { MoneyShares } from './MoneyShares';

/** With which kinds of treatments the clinic earns its money. */
export function ProfitByCategory() {
  const { profitByCategory, profitByTreatmentType, currency } = useInsightsFigures();
  const isByCategory = useValue(insightsOptions.profitByCategoryMode) === 'category';
  const colorOf = useChartColors();
  const rows = isByCategory
    ? profitByCategory.map((row) => ({ name: row.category_name || 'غير مصنف', value: row.org_profit }))
    : profitByTreatmentType.map((row) => ({ name: row.treatment_type_name || 'غير معروف', value: row.org_profit }));
  const parts = rows.map(({ name, value }, index) => ({ name, value: value ?? 0, color: colorOf(index) }));
  // Called in both modes, since a hook may not depend on a condition. Its result is used by
  // category only; by service, the ring gets the parts unmerged.
  const firstParts = useFirstParts(parts, 'فئات أخرى');
  return <MoneyShares currency={currency} shares={isByCategory ? firstParts : parts} />;
}

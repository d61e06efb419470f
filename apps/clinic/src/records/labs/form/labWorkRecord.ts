import { changesSince } from '../../../components/forms/changesSince';
import { type AmountValue, readAmount } from '../../../utils/evaluateExpression';
import { applyUnitPrice, parsePricingUnit } from '../../services/unitPricing';
import type { LabWorkRow } from '../labWorkQueries';
import type { LabServiceItem } from '../services/useLabServices';

/** What the form edits of lab work: with an id, of an item that is stored. */
export type LabWorkRecord = {
  lab_work_item_id?: string;
  lab_service_id?: string | null;
  lab_id?: string | null;
  name?: string | null;
  notes?: string | null;
  cost_amount?: AmountValue;
  cost_currency?: string | null;
};

export const toLabWorkRecord = (row: LabWorkRow | null, defaultCurrency: string): LabWorkRecord =>
  row
    ? {
        lab_work_item_id: row.id,
        lab_service_id: row.lab_service_id ?? '',
        lab_id: row.lab_id ?? '',
        name: row.name ?? '',
        notes: row.notes ?? '',
        cost_amount: row.cost_amount ?? 0,
        cost_currency: row.cost_currency ?? defaultCurrency,
      }
    : { cost_currency: defaultCurrency };

/** What differs from what the form was opened with, as it is stored. */
export const labWorkChanges = (opened: LabWorkRecord, values: LabWorkRecord) => {
  const read = (record: LabWorkRecord) => ({
    lab_service_id: record.lab_service_id,
    lab_id: record.lab_id,
    name: record.name?.trim(),
    notes: record.notes?.trim(),
    amount: readAmount(record.cost_amount),
    currency: record.cost_currency,
  });
  return changesSince(
    [['lab_service_id'], ['lab_id'], ['name'], ['notes'], ['amount', 'currency']],
    read(opened),
    read(values),
  );
};

type Options = { opened: LabWorkRecord; toothCount: number; defaultCurrency: string };

/** What follows from choosing a lab's service. Back at the one that was ordered, its agreed price returns. */
export const valuesOfLabService = (
  service: LabServiceItem,
  { opened, toothCount, defaultCurrency }: Options,
): LabWorkRecord => {
  const { lab_id, lab_service_name, default_amount, default_currency, unit } = service;
  const isOrdered = Boolean(opened.lab_work_item_id) && opened.lab_service_id === service.key;
  return {
    lab_id,
    name: lab_service_name ?? '',
    cost_amount: isOrdered
      ? opened.cost_amount
      : applyUnitPrice(default_amount ?? 0, parsePricingUnit(unit), toothCount),
    cost_currency: isOrdered ? opened.cost_currency : default_currency || defaultCurrency,
  };
};

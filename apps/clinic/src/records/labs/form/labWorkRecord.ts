import { changesSince } from '#/components/forms/changesSince';
import { type ColumnValues, type Complete, storedColumns } from '#/library/data/storedColumns';
import { applyUnitPrice, parsePricingUnit } from '#/records/services/unitPricing';
import type { LabWorkRow } from '../labWorkQueries';
import type { LabServiceItem } from '../services/labServiceItem';
import { LAB_WORK_COLUMNS } from '../submitLabWorkItem';

type Columns = ColumnValues<typeof LAB_WORK_COLUMNS>;

/** The values of the lab work form. A stored item has a `lab_work_item_id`. */
export type LabWorkRecord = Omit<Columns, 'amount' | 'currency'> & {
  lab_work_item_id?: string;
  cost_amount?: Columns['amount'];
  cost_currency?: Columns['currency'];
};

export const toLabWorkRecord = (row: LabWorkRow | null, defaultCurrency: string): LabWorkRecord =>
  row
    ? ({
        lab_work_item_id: row.id,
        lab_service_id: row.lab_service_id ?? '',
        lab_id: row.lab_id ?? '',
        name: row.name ?? '',
        notes: row.notes ?? '',
        cost_amount: row.cost_amount ?? 0,
        cost_currency: row.cost_currency ?? defaultCurrency,
      } satisfies Complete<LabWorkRecord>)
    : { cost_currency: defaultCurrency };

const storedRecord = ({ cost_amount: amount, cost_currency: currency, ...others }: LabWorkRecord) =>
  storedColumns(LAB_WORK_COLUMNS, { ...others, amount, currency });

/** The columns that the form has changed. Amount and currency are saved together. */
export const labWorkChanges = (opened: LabWorkRecord, values: LabWorkRecord) =>
  changesSince(storedRecord(opened), storedRecord(values), [['amount', 'currency']]);

type Options = { opened: LabWorkRecord; toothCount: number; defaultCurrency: string };

/** The values to fill in when a service is chosen. Choosing the stored service again restores its agreed cost. */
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

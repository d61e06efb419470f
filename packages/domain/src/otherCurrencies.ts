import type { TableName } from './tables.ts';

const money = { amount: 'amount', currency: 'currency' } as const;

/**
 * The tables with prices and payments: their columns, and where the same money stands in the clinic's other currencies
 * (`key` names the price there). The server converts it, and so does a device for what it corrects without a network.
 */
export const PRICED_TABLES = {
  treatments: { ...money, amounts: 'treatment_other_currency_amounts', key: 'treatment_id' },
  transactions: { ...money, amounts: 'transaction_other_currency_amounts', key: 'transaction_id' },
  lab_work_items: { ...money, amounts: 'lab_work_item_other_currency_amounts', key: 'lab_work_item_id' },
  lab_services: {
    amount: 'default_amount',
    currency: 'default_currency',
    amounts: 'lab_service_other_currency_amounts',
    key: 'lab_service_id',
  },
  treatment_type_organization_customizations: {
    ...money,
    amounts: 'treatment_type_other_currency_amounts',
    key: 'treatment_type_organization_customization_id',
  },
} as const satisfies {
  readonly [Table in TableName]?: { amount: string; currency: string; amounts: TableName; key: string };
};
export type PricedTable = keyof typeof PRICED_TABLES;

type Row = Readonly<Record<string, unknown>>;

/** Whether a price or payment was changed in such a way that its amounts in other currencies no longer fit. */
export const needsConversion = (table: PricedTable, before: Row, after: Row): boolean => {
  const { amount, currency } = PRICED_TABLES[table];
  const decisive = [amount, currency, 'paid_at', 'preferred_display_currency'];
  return decisive.some((column) => (before[column] ?? null) !== (after[column] ?? null));
};

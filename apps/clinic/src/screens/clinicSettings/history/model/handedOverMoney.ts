import type { AuditLogRow } from '@quorvelane/domain/auditEntries';
import { isAuditMetadataV2 } from '../labels/auditRows';

/** What was handed over for a transaction before and after a write, which removes, changes or adds these amounts. */
const handedOverIn = (write: readonly AuditLogRow[], transactionId: unknown, currency: unknown) => {
  const amounts: { before?: unknown; after?: unknown } = {};
  for (const { table_name, operation, metadata } of write) {
    if (table_name !== 'transaction_other_currency_amounts' || !isAuditMetadataV2(metadata)) continue;
    const { snapshot, diff } = metadata;
    if (snapshot?.transaction_id !== transactionId || snapshot?.currency !== currency) continue;
    if (operation !== 'INSERT') amounts.before = diff?.amount?.before ?? snapshot?.amount;
    if (operation !== 'DELETE') amounts.after = snapshot?.amount;
  }
  return amounts;
};

const toHandedOver = (row: AuditLogRow, write: readonly AuditLogRow[]): AuditLogRow => {
  if (row.table_name !== 'transactions' || !isAuditMetadataV2(row.metadata)) return row;
  const { snapshot, diff } = row.metadata;
  const currency = snapshot?.preferred_display_currency;
  if (!currency || currency === snapshot?.currency || diff?.currency || diff?.preferred_display_currency) return row;
  const { before, after } = handedOverIn(write, snapshot?.id, currency);
  const amount = row.operation === 'DELETE' ? before : after;
  if (amount === undefined || (diff?.amount && before === undefined)) return row;
  const metadata = {
    ...row.metadata,
    snapshot: { ...snapshot, amount, currency },
    ...(diff?.amount && { diff: { ...diff, amount: { before, after } } }),
  };
  return { ...row, metadata };
};

/**
 * Who pays pounds for a price in dollars knows the payment in pounds. Its entry has dollars: the pounds stand in others
 * of the same write, which are hidden.
 */
export const inHandedOverMoney = (rows: AuditLogRow[], write: readonly AuditLogRow[]): AuditLogRow[] => {
  const told = rows.map((row) => toHandedOver(row, write));
  return told.every((row, at) => row === rows[at]) ? rows : told;
};

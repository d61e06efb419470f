import type { ExplorerDocument } from '../ExplorerDocument';
import { buildRows, type GroupBy } from '../explorer/order/buildRows';
import { type SortKey, sortDocuments } from '../explorer/order/sortDocuments';

type Order = { sortBy: SortKey; groupBy: GroupBy; locale?: string; now: number };

const NONE: ReadonlySet<string> = new Set();

/** The documents in the order in which the explorer shows them, with those of collapsed groups. */
export const explorerOrder = (
  documents: readonly ExplorerDocument[],
  { sortBy, groupBy, locale = 'ar', now }: Order,
): ExplorerDocument[] =>
  buildRows(sortDocuments(documents, sortBy, locale), groupBy, NONE, now).flatMap((row) =>
    row.kind === 'item' ? [row.doc] : [],
  );

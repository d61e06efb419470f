import type { StoredValue } from '@quorvelane/domain/upload';

/** A row of whichever table, for code that goes by the table's description. */
export type AnyRow = { id: string } & { [column: string]: StoredValue };

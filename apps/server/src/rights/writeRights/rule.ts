import type { WriteOperation } from '@quorvelane/domain/permissions';
import type { StoredRow, TableName } from '@quorvelane/domain/tables';

export type WriteContext = {
  viewer: { userId: string; memberId: string; roles: readonly string[] };
  /** The row as it was before the write, or one that the same transaction adds. */
  read<T extends TableName>(table: T, id: string): StoredRow<T> | undefined;
  /** Rows as they were before the transaction. */
  find<T extends TableName>(table: T, where: Partial<StoredRow<T>>): StoredRow<T>[];
  /** Whether the same transaction added the row: what comes with a new row needs no more than the row itself. */
  isNew?(table: TableName, id: string): boolean;
};

/** All entries are needed; of an entry that is itself a list, any one will do. */
export type NeededPermissions = readonly (string | readonly string[])[];

export type Write<T extends TableName> = WriteContext & {
  operation: WriteOperation;
  before?: StoredRow<T>;
  after?: StoredRow<T>;
  /** The row as it was and as it will be: a right is not gained by changing whose the row is. */
  versions: StoredRow<T>[];
  changes(column: keyof StoredRow<T>): boolean;
  /** Whether the column counts as changed because the member can't read what it held. */
  isUnseen(column: keyof StoredRow<T>): boolean;
  /** Whether an update changes no other columns than these. */
  changesOnly(...columns: (keyof StoredRow<T>)[]): boolean;
};

/** Returns undefined where no permission is enough, as for what only the server writes. */
export type Rule<T extends TableName> = (write: Write<T>) => NeededPermissions | undefined;
export type Rules = { readonly [T in TableName]?: Rule<T> };

export const ACTIONS = { insert: 'add', update: 'edit', delete: 'delete' } as const;

export const byResource =
  (resource: string): Rule<TableName> =>
  ({ operation }) => [`${resource}.${ACTIONS[operation]}`];

/** A category can also be added while one edits what belongs into it, such as a service. */
export const categoryOf =
  (resource: string): Rule<TableName> =>
  ({ operation }) =>
    operation === 'insert' ? [[`${resource}.add`, `${resource}.edit`]] : [`${resource}.${ACTIONS[operation]}`];

export const always =
  (permission: string): Rule<TableName> =>
  () => [permission];

export const keyOf = ({ on, action }: { on: string; action: string }): string => `${on}.${action}`;

export const isOwn = (memberId: string | null | undefined, { viewer }: WriteContext): boolean =>
  !!memberId && memberId === viewer.memberId;

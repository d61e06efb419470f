import type { StoredRow, TableName } from '@quorvelane/domain/tables';
import { clinicRules } from './writeRights/clinicRules.ts';
import { moneyRules } from './writeRights/moneyRules.ts';
import { patientRules } from './writeRights/patientRules.ts';
import { personalRules } from './writeRights/personalRules.ts';
import { planningRules } from './writeRights/planningRules.ts';
import type { NeededPermissions, Rule, Rules, WriteContext } from './writeRights/rule.ts';
import { treatmentRules } from './writeRights/treatmentRules.ts';

export type { NeededPermissions, WriteContext } from './writeRights/rule.ts';

/** An insert has no `before`, a deletion no `after`. */
export type RowWrite<T extends TableName = TableName> = {
  table: T;
  before?: StoredRow<T>;
  after?: StoredRow<T>;
  /**
   * Columns that the sender can't read. They always count as changed, or the permissions that a change needs would tell
   * whether the sent value is the stored one.
   */
  unseen?: ReadonlySet<string>;
};

const rules: Rules = {
  ...patientRules,
  ...treatmentRules,
  ...planningRules,
  ...moneyRules,
  ...clinicRules,
  ...personalRules,
};

/** Whether members write such rows at all; all others are the server's. */
export const isWrittenByMembers = (table: TableName): boolean => Object.hasOwn(rules, table);

/**
 * The permissions that the write needs, or undefined when no permission is enough. The application has its own checks,
 * ability by ability; `sameAnswers.test.ts` keeps both in agreement.
 *
 *     neededPermissions({ table: 'chairs', after: chair }, context) // ['chairs.add']
 */
export const neededPermissions = <T extends TableName>(
  { table, before, after, unseen = new Set() }: RowWrite<T>,
  context: WriteContext,
): NeededPermissions | undefined => {
  const rule = rules[table] as Rule<T> | undefined;
  const changed = new Set<unknown>(
    before && after
      ? (Object.keys(after) as (keyof StoredRow<T>)[]).filter(
          (name) => unseen.has(name as string) || (before[name] ?? null) !== (after[name] ?? null),
        )
      : [],
  );
  changed.delete('updated_at');
  const needed = rule?.({
    ...context,
    operation: !before ? 'insert' : after ? 'update' : 'delete',
    before,
    after,
    versions: [before, after].filter((row) => row !== undefined),
    changes: (column) => changed.has(column),
    isUnseen: (column) => unseen.has(column as string),
    changesOnly: (...columns) => changed.size > 0 && [...changed].every((name) => columns.includes(name as never)),
  });
  return needed && [...new Map(needed.map((permission) => [String(permission), permission])).values()];
};

/** Whether a member who holds what `may` says can make the write. */
export const mayWrite = <T extends TableName>(
  write: RowWrite<T>,
  context: WriteContext,
  may: (permission: string) => boolean,
): boolean =>
  neededPermissions(write, context)?.every((needed) =>
    typeof needed === 'string' ? may(needed) : needed.some((permission) => may(permission)),
  ) ?? false;

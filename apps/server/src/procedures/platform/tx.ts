/*
 * Stores batches of changes to system alerts and their translations for the operators' console.
 * The `mutation` schema fixes which tables, operations and columns a batch may name. `carryOut`
 * then applies the changes in order, checks the caller's rights for each, and returns the ids it
 * touched. From these `upload` reads the final rows, answers them and notes each in the history.
 * All of it runs in one transaction, so a change that throws undoes those before it.
 */
import { randomUUID } from 'node:crypto';
import { MAX_TEXT_LENGTH, type StoredRow, type TableName } from '@quorvelane/domain/tables';
import {
  alertTranslationsInitializer,
  alertTranslationsMutator,
  systemAlertsInitializer,
  systemAlertsMutator,
} from '@quorvelane/superadmin-db/tables';
import { type ZodObject, z } from 'zod';
import { platformHistoryOf } from '../../operators/platformHistory.ts';
import { toAlertTranslation, toSystemAlert } from '../../operators/systemAlerts.ts';
import type { Services } from '../../services.ts';
import { ApiError } from '../ApiError.ts';
import { type Operator, operator, router } from '../base.ts';

/**
 * Rebuilt as a strict object, so a column outside the shape is refused and not silently dropped.
 */
const insertInto = <Table extends string, Shape extends z.core.$ZodShape>(table: Table, row: ZodObject<Shape>) =>
  z.strictObject({ table: z.literal(table), operation: z.literal('insert'), data: z.strictObject(row.shape) });
/**
 * The row is named by `key` alone. The schemas passed in below omit `id`, so an update cannot give
 * a row another id.
 */
const changeOf = <Table extends string, Shape extends z.core.$ZodShape>(table: Table, row: ZodObject<Shape>) =>
  z.strictObject({
    table: z.literal(table),
    operation: z.literal('update'),
    key: z.uuid(),
    data: z.strictObject(row.shape),
  });
const deletionFrom = <Table extends string>(table: Table) =>
  z.strictObject({ table: z.literal(table), operation: z.literal('delete'), key: z.uuid() });

/** Limited, since every device gets it, and whoever opens the sign-in page. */
const message = z.string().max(MAX_TEXT_LENGTH);

/** The only tables and columns that the console writes this way, whatever a request names. */
const mutation = z.union([
  insertInto('system_alerts', systemAlertsInitializer),
  insertInto('alert_translations', alertTranslationsInitializer.extend({ message })),
  changeOf('system_alerts', systemAlertsMutator.omit({ id: true })),
  changeOf('alert_translations', alertTranslationsMutator.omit({ id: true }).extend({ message: message.optional() })),
  deletionFrom('system_alerts'),
  deletionFrom('alert_translations'),
]);
type Mutation = z.infer<typeof mutation>;

/**
 * The permission that each operation needs. Translations have none of their own: they are checked
 * as 'system_alerts' too.
 */
const ACTIONS = { insert: 'create', update: 'update', delete: 'delete' } as const;

/** Dates become ISO strings, as rows hold them. */
const toStored = (data: object) =>
  Object.fromEntries(
    Object.entries(data)
      .filter(([, value]) => value !== undefined)
      .map(([column, value]) => [column, value instanceof Date ? value.toISOString() : value]),
  );

const toDto = {
  system_alerts: (row: StoredRow<'system_alerts'>) => toSystemAlert(row),
  alert_translations: (row: StoredRow<'alert_translations'>) => toAlertTranslation(row),
};

/**
 * Has to run inside a transaction, since it writes as it goes and may throw halfway.
 */
const carryOut = ({ rows }: Services, caller: Operator, batch: readonly Mutation[]) => {
  const now = new Date().toISOString();
  // Alerts inserted earlier in this batch. A text that stands before its alert does not count as
  // belonging to a new one and is refused.
  const newAlerts = new Set<string>();
  const touched = new Map<Mutation['table'], Set<string>>();
  // A set per table, so a row changed twice in a batch is answered and noted once.
  const touch = (table: Mutation['table'], id: string) => touched.set(table, (touched.get(table) ?? new Set()).add(id));

  for (const change of batch) {
    const { table, operation } = change;
    // Another text for an alert that is shown already is a change of that alert.
    const addsToOld = table === 'alert_translations' && operation === 'insert' && !newAlerts.has(change.data.alert_id);
    caller.demand({ on: 'system_alerts', action: addsToOld ? 'update' : ACTIONS[operation] });

    if (operation === 'delete') {
      touch(table, change.key);
      if (table === 'system_alerts') {
        // The texts go before their alert and are not touched, so deleting an alert answers `{
        // system_alerts: [] }` and nothing about translations.
        for (const { id } of rows.find('alert_translations', { alert_id: change.key })) {
          rows.remove('alert_translations', id);
        }
      }
      rows.remove(table, change.key);
      continue;
    }
    const id = operation === 'insert' ? (change.data.id ?? randomUUID()) : change.key;
    const before = rows.read(table as TableName, id);
    // An insert may bring its own id, but must not overwrite a row that has it.
    if (operation === 'insert' && before) throw new ApiError('CONFLICT');
    if (operation === 'update' && !before) throw new ApiError('NOT_FOUND');
    const defaults =
      table === 'system_alerts' ? { level: 'info', audience: 'all', dismissibility: 'dismissable' } : undefined;
    // Later parts win. For an update, `before` overrides the defaults and keeps the old
    // `created_at`, while `updated_at` is renewed unless the request sends one. `toStored` drops
    // undefined values, so changing a 'warn' alert with `{ level: 'error' }` leaves its audience
    // alone. `id` comes last, so nothing in the data can replace it.
    const row = { ...defaults, created_at: now, ...before, updated_at: now, ...toStored(change.data), id };
    if (table === 'alert_translations') {
      const { alert_id, locale } = row as Partial<StoredRow<'alert_translations'>>;
      // Checks the merged row, so updates are held to this as well. An alert inserted earlier in
      // the batch is already stored and is found.
      if (!alert_id || !rows.read('system_alerts', alert_id)) throw new ApiError('BAD_REQUEST');
      // Two texts in one language would both be shown.
      const others = rows.find('alert_translations', { alert_id, locale }).filter((other) => other.id !== id);
      if (others.length > 0) throw new ApiError('CONFLICT');
    }
    rows.write(table, row);
    if (table === 'system_alerts' && operation === 'insert') newAlerts.add(id);
    touch(table, id);
  }
  return touched;
};

export const txRouter = router({
  /** Stores the whole batch or nothing. Answers the rows as they are afterwards, without deleted ones. */
  upload: operator('tx.upload')
    .input(z.object({ mutations: z.array(mutation).min(1).max(100), metadata: z.unknown().optional() }))
    .mutation(({ ctx: { services, operator: caller }, input }) =>
      services.store.transaction(() => {
        const touched = carryOut(services, caller, input.mutations);
        const results: Record<string, object[]> = {};
        for (const [table, ids] of touched) {
          // Read after the whole batch, so each row shows its final state, and deleted ones drop
          // out.
          const rows = [...ids].flatMap((id) => services.rows.read(table, id) ?? []);
          // The cast is needed because the compiler cannot tie `table` to the matching converter;
          // a new table in `mutation` needs its own entry in `toDto`.
          results[table] = rows.map((row) => toDto[table](row as never));
          for (const id of ids) {
            // One entry per touched row, with its final content, or null if it was deleted.
            platformHistoryOf(services.store).note({
              actor_id: caller.userId,
              action: 'tx.upload',
              target: id,
              reason: null,
              details: { table, row: services.rows.read(table, id) ?? null },
            });
          }
        }
        return { results };
      }),
    ),
});

/*
 * Builds a TanStack DB collection whose reads and writes go through callbacks of the caller. The
 * subset that a live query needs reaches `load`, which turns it into list input, fetches the rows
 * and checks them. Writes reach the handlers, which upload them and then bring the collection up
 * to date without another fetch. The handlers use `collection`, which is assigned after them, so
 * they can only run once it has been created.
 */
import { BTreeIndex, createCollection, type LoadSubsetOptions } from '@tanstack/db';
import { queryCollectionOptions } from '@tanstack/query-db-collection';
import type { QueryClient } from '@tanstack/react-query';
import { type ZodType, z } from 'zod';
import { loadSubsetToListInput } from './loadSubsetToListInput.ts';
import type { SuperadminListInput, SuperadminMutation, Upload } from './messages.ts';

type Options<Row> = {
  /** The table's name on the server. */
  table: string;
  /** The beginning of the keys of all its queries, such as `['superadmin', 'systemAlerts']`. */
  queryKey: readonly string[];
  schema: ZodType<Row>;
  getKey: (row: Row) => string;
  queryClient: QueryClient;
  fetch: (input: SuperadminListInput) => Promise<Row[]>;
  defaultOrderBy: NonNullable<SuperadminListInput['orderBy']>;
  refetchInterval?: number;
  staleTime?: number;
  enabled?: boolean;
  /** Without them, the collection is read-only. */
  mutations?: { initializer: ZodType; mutator: ZodType; upload: Upload };
};

type Written = { key: unknown; modified: object; changes: object };
type Writes = { transaction: { mutations: readonly Written[] } };

/**
 * Leaves out the keys of options that weren't given, so that the library sees them as absent
 * instead of set to undefined.
 */
const withoutUndefined = <T extends object>(options: T) =>
  Object.fromEntries(Object.entries(options).filter(([, value]) => value !== undefined)) as Partial<T>;

/**
 * One table of the platform, in the browser. It loads the rows for which live queries ask. Writes are visible at once,
 * and undone if the server refuses them.
 */
export const createSuperadminCollection = <Row extends object>({
  table,
  queryKey,
  schema,
  getKey,
  queryClient,
  fetch,
  defaultOrderBy,
  refetchInterval,
  staleTime,
  enabled,
  mutations,
}: Options<Row>) => {
  const fail = (what: string, { message }: Error) =>
    new Error(`[@quorvelane/superadmin-db ${queryKey.join('.')}] ${what} validation failed: ${message}`);
  const rowsSchema = z.array(schema);

  const load = async (subset?: LoadSubsetOptions): Promise<Row[]> => {
    const input = loadSubsetToListInput(subset);
    // A request without an order gets the default one, so that a limit or offset cuts from a
    // defined sequence: `{ limit: 20 }` is sent with `defaultOrderBy` added.
    const rows = await fetch(input.orderBy ? input : { ...input, orderBy: [...defaultOrderBy] });
    // The schema only checks. The rows are returned as fetched, so defaults or transforms in the
    // schema have no effect on them.
    const { error } = rowsSchema.safeParse(rows);
    if (error) throw fail('collection item', error);
    return rows;
  };

  const write = (
    what: 'insert' | 'update',
    rowSchema: ZodType,
    upload: Upload,
    describe: (mutation: Written) => SuperadminMutation,
  ) => {
    return async ({ transaction }: Writes) => {
      const entries = transaction.mutations.map(describe);
      // All entries are checked before the upload, so one invalid entry keeps the whole
      // transaction from being sent. The error rejects the handler, which undoes the optimistic
      // change.
      for (const { data } of entries) {
        const { error } = rowSchema.safeParse(data);
        if (error) throw fail(what, error);
      }
      const { results } = await upload({ mutations: entries });
      const rows = results[table] as Row[] | undefined;
      if (rows?.length) await collection.utils.writeUpsert(rows);
      // The answer has the written rows already.
      return { refetch: false };
    };
  };

  // Inserts send the whole row, updates only the changed fields with the key, deletes only the
  // key.
  const handlers = mutations && {
    onInsert: write('insert', mutations.initializer, mutations.upload, ({ modified }) => ({
      table,
      operation: 'insert',
      data: modified,
    })),
    onUpdate: write('update', mutations.mutator, mutations.upload, ({ key, changes }) => ({
      table,
      operation: 'update',
      key: String(key),
      data: changes,
    })),
    onDelete: async ({ transaction }: Writes) => {
      const keys = transaction.mutations.map(({ key }) => String(key));
      await mutations.upload({ mutations: keys.map((key) => ({ table, operation: 'delete', key })) });
      // Runs only after the upload has succeeded. Without it, the rows would reappear when the
      // optimistic deletion ends, since nothing is fetched again.
      await collection.utils.writeDelete(keys);
      return { refetch: false };
    },
  };

  const collection = createCollection(
    queryCollectionOptions({
      id: queryKey.join(':'),
      queryKey: [...queryKey],
      queryClient,
      getKey,
      syncMode: 'on-demand',
      // Without an index, a page could ask for all rows of the table.
      autoIndex: 'eager',
      defaultIndexType: BTreeIndex,
      queryFn: ({ meta }): Promise<Row[]> => load(meta?.loadSubsetOptions as LoadSubsetOptions | undefined),
      ...withoutUndefined({ refetchInterval, staleTime, enabled }),
      ...handlers,
    }),
  );
  return collection;
};

export type SuperadminCollection<Row extends object> = ReturnType<typeof createSuperadminCollection<Row>>;

import { createTransaction, type Transaction } from '@tanstack/db';
import type { SuperadminDb } from './createSuperadminDb.ts';
import type { SuperadminMutation } from './messages.ts';

type Options = { autoCommit?: boolean; metadata?: Record<string, unknown> };

/** Writes to several tables. They are visible at once, and sent to the server as one batch. */
export const createSuperadminTransaction = (db: SuperadminDb, { autoCommit, metadata }: Options = {}): Transaction =>
  createTransaction({
    ...(autoCommit !== undefined && { autoCommit }),
    ...(metadata && { metadata }),
    mutationFn: async ({ transaction }) => {
      const deleted = new Map<string, Set<string>>();
      const mutations = transaction.mutations.map(
        ({ collection, type, key, modified, changes }): SuperadminMutation => {
          const table = db.resolveTable(collection);
          if (!table) {
            throw new Error(
              'createSuperadminTransaction: optimistic mutation targets a collection not registered with the superadmin db',
            );
          }
          if (type === 'insert') return { table, operation: type, data: modified };
          if (type === 'update') return { table, operation: type, key: String(key), data: changes };
          deleted.set(table, (deleted.get(table) ?? new Set()).add(String(key)));
          return { table, operation: type, key: String(key) };
        },
      );
      const { results } = await db.upload(metadata ? { mutations, metadata } : { mutations });

      for (const [table, answered] of Object.entries(results)) {
        const utils = db.resolveCollection(table)?.utils;
        if (!utils) continue;
        const gone = deleted.get(table) ?? new Set();
        // The answer may contain rows that were just deleted.
        const rows = (answered as { id: string }[]).filter(({ id }) => !gone.has(String(id)));
        if (rows.length > 0) await utils.writeUpsert(rows);
        if (gone.size > 0) await utils.writeDelete([...gone]);
      }
    },
  });

/**
 * Runs `write`, and sends all of its changes to the collections as one transaction. If the server refuses it, all of
 * them are undone, and the promise rejects.
 */
export const createSuperadminAction = async (
  db: SuperadminDb,
  write: (transaction: Transaction) => void,
  options: Omit<Options, 'autoCommit'> = {},
): Promise<void> => {
  const transaction = createSuperadminTransaction(db, { ...options, autoCommit: false });
  transaction.mutate(() => write(transaction));
  await transaction.commit();
};

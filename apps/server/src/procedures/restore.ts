import { z } from 'zod';
import { formerServerOf } from '../restore/formerServer.ts';
import { restoreDeletionsInSteps } from '../restore/restoreDeletions.ts';
import { restoreRowsInSteps } from '../restore/restoreRows.ts';
import { serverStarts } from '../restore/serverStarts.ts';
import type { SentDeletion } from '../restore/waitingDeletions.ts';
import { perStore } from '../store/perStore.ts';
import { ApiError } from './ApiError.ts';
import { signedIn } from './base.ts';
import { readEach } from './readEach.ts';

/**
 * Sessions whose devices know what the server has lost: only they may restore rows, or deletions. Each with the last
 * operation that it has in common with the server.
 */
const witnessesOf = perStore(() => new Map<string, number>());

/** The id of a device's database. Each new one is kept, so it may not be long. */
export const databaseId = z.string().max(100);

/**
 * Of a table, a row or a column. They are kept of what is refused, and don't count when an upload is divided into parts
 * that are applied at once. All are shorter than what is left of a longer one, which is refused like any wrong name.
 */
export const sentName = z.string().transform((name) => name.slice(0, 101));

/** For a device that meets a new start of the server; see serverStarts. */
const findGap = signedIn
  .input(
    z.object({
      starts: z.array(z.string()).max(100),
      lastOperation: z.number().int(),
      /** When the device had a connection to the server last. Earlier builds tell when they got something last. */
      syncedAt: z.date().optional(),
    }),
  )
  .query(({ ctx: { services, session }, input }) => {
    const starts = serverStarts(services.store);
    const gap = starts.findGap(input.starts, input.lastOperation, session.sessionId);
    if (gap !== null) witnessesOf(services.store).set(session.sessionId, gap);
    // Also a device that lacks nothing knows until when the former server was there.
    const former = formerServerOf(services.store);
    if (input.syncedAt && (gap !== null || starts.isFromBeforeRestore(input.starts))) former.noteSeen(input.syncedAt);
    else if (gap !== null) former.noteSeenToEnd();
    return gap;
  });

/** For somebody who leaves a device on which another user's data was left. */
const hasAll = signedIn
  .input(z.object({ start: z.string(), lastOperation: z.number().int() }))
  .query(({ ctx: { services }, input }) => serverStarts(services.store).hasAll(input.start, input.lastOperation));

const sentDeletion = z.object({
  table_name: sentName,
  row_id: sentName,
  client_change_id: z.number().int(),
  sent_at: sentName.optional(),
});

const keptRow = z.object({
  table_name: z.string(),
  id: z.string(),
  value: z.record(z.string(), z.unknown()),
  operation: z.number().int().optional(),
});

/** What devices call once they meet a restored server. Installed applications know these names. */
export const restoreProcedures = {
  findGap,
  hasAll,
  bringBack: signedIn
    .input(z.object({ rows: z.array(keptRow).max(1000) }))
    .mutation(({ ctx: { services, session }, input, signal = new AbortController().signal }) => {
      const gap = witnessesOf(services.store).get(session.sessionId);
      if (gap === undefined) throw new ApiError('FORBIDDEN');
      return restoreRowsInSteps(services, session.userId, input.rows, gap, signal);
    }),
  deleteAgain: signedIn
    // A save may hold any number of deletions, as when it was uploaded.
    .input(z.object({ clientDbId: databaseId, saves: z.array(z.custom<SentDeletion[]>(Array.isArray)).max(1000) }))
    .mutation(async ({ ctx: { services, session }, input, signal = new AbortController().signal }) => {
      const gap = witnessesOf(services.store).get(session.sessionId);
      if (gap === undefined) throw new ApiError('FORBIDDEN');
      for (const save of input.saves) await readEach(sentDeletion, save, signal);
      return restoreDeletionsInSteps(services, session.userId, { ...input, gap }, signal);
    }),
  /** When the copy was made from which the server was restored last; null if it doesn't know. */
  copiedAt: signedIn.query(({ ctx: { services } }) => serverStarts(services.store).copiedAt()),
};

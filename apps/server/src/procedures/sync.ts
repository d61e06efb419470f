import { WRITE_OPERATIONS } from '@quorvelane/domain/permissions';
import type { LateRefusal, RefusedChange, RefusedChanges, UploadChange, UploadResult } from '@quorvelane/domain/upload';
import { z } from 'zod';
import { rest } from '../jobs/inSteps.ts';
import { whenWaitingIsApplied } from '../sync/upload/applyWaiting.ts';
import { uploadQueues } from '../sync/upload/uploadQueues.ts';
import { waitingUploadsOf } from '../sync/upload/waitingUploads.ts';
import { uploadInSteps } from '../sync/upload.ts';
import { ApiError } from './ApiError.ts';
import { router, signedIn } from './base.ts';
import { databaseId, restoreProcedures } from './restore.ts';

/**
 * Of a table, a row or a column. They are kept of what is refused, and don't count when an upload is divided into parts
 * that are applied at once. All are shorter than what is left of a longer one, which is refused like any wrong name.
 */
const sentName = z.string().transform((name) => name.slice(0, 101));

const sentChange = z.object({
  operation: z.enum(WRITE_OPERATIONS),
  table_name: sentName,
  id: sentName,
  row_id: sentName,
  value: z.record(sentName, z.unknown()).optional(),
  previous: z.record(sentName, z.unknown()).optional(),
  write_id: z.string().optional(),
  client_change_id: z.number().int(),
});

const uploadRequest = z.object({
  transactions: z.array(
    z.object({
      id: z.number().nullable(),
      client_db_id: databaseId.optional(),
      /** Checked by `readChanges`. */
      changes: z.custom<UploadChange[]>(Array.isArray),
    }),
  ),
});

const CHECKED_AT_ONCE = 2000;

/**
 * Only what no version of the application sends is an error here, since devices repeat a failed upload for ever.
 * Unknown names and values are refused change by change. What is read takes the place of what was sent: an import has
 * no room in the memory for both.
 */
const readChanges = async (changes: UploadChange[], signal: AbortSignal): Promise<void> => {
  for (const [index, sent] of changes.entries()) {
    const { data } = sentChange.safeParse(sent);
    if (!data) throw new ApiError('BAD_REQUEST');
    changes[index] = data;
    if (index % CHECKED_AT_ONCE === 0) await rest(signal);
  }
};

/** Groups refusals by their reason: an import of thousands of rows is refused for a single one, which is sent once. */
const byReason = (refused: readonly RefusedChange[]): RefusedChanges[] => {
  const reasons = new Map<string, RefusedChanges>();
  for (const { client_change_id, code, message } of refused) {
    const known = reasons.get(`${code} ${message}`);
    if (known) known.client_change_ids.push(client_change_id);
    else reasons.set(`${code} ${message}`, { client_change_ids: [client_change_id], code, message });
  }
  return [...reasons.values()];
};

const upload = signedIn.input(uploadRequest).mutation(async (call): Promise<{ result: UploadResult }> => {
  const { ctx, input, signal = new AbortController().signal } = call;
  const { rows, store } = ctx.services;
  const refused: RefusedChange[] = [];
  const banned = new Set<string>();
  for (const { changes } of input.transactions) await readChanges(changes, signal);
  for (const transaction of input.transactions) {
    for (const one of await uploadInSteps(ctx.services, ctx.session.userId, transaction, signal)) refused.push(one);
    for (const clinic of waitingUploadsOf(store).clinicsOf(ctx.session.userId, transaction)) {
      if (rows.read('organizations', clinic)?.banned_at) banned.add(clinic);
    }
  }
  const result: UploadResult = { status: 'success', refused: byReason(refused) };
  return { result: banned.size > 0 ? { ...result, banned_clinics: [...banned] } : result };
});

const LATE_REFUSALS_AT_ONCE = 500;

/** What was refused of the changes that had to wait for a banned clinic, after the last one that the device knows. */
const lateRefusals = signedIn
  .input(z.object({ clientDbId: databaseId, after: z.number().int() }))
  .query(
    async ({ ctx, input: { clientDbId, after } }): Promise<{ refused: LateRefusal[]; isMoreExpected: boolean }> => {
      // The device asks as soon as it hears that the clinic is open.
      await whenWaitingIsApplied(ctx.services);
      const { store } = ctx.services;
      const { userId } = ctx.session;
      const refused = uploadQueues(store)(userId, clientDbId).lateRefusals(after, LATE_REFUSALS_AT_ONCE);
      const isWaiting = waitingUploadsOf(store).clinicsOf(userId, { client_db_id: clientDbId }).length > 0;
      return { refused, isMoreExpected: isWaiting || refused.length === LATE_REFUSALS_AT_ONCE };
    },
  );

export const syncRouter = router({ upload, uploadTransactional: upload, lateRefusals, ...restoreProcedures });

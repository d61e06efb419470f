import { WRITE_OPERATIONS } from '@quorvelane/domain/permissions';
import type { LateRefusal, RefusedChange, RefusedChanges, UploadChange, UploadResult } from '@quorvelane/domain/upload';
import { z } from 'zod';
import { whenWaitingIsApplied } from '../sync/upload/applyWaiting.ts';
import { uploadQueues } from '../sync/upload/uploadQueues.ts';
import { waitingUploadsOf } from '../sync/upload/waitingUploads.ts';
import { uploadInSteps } from '../sync/upload.ts';
import { router, signedIn } from './base.ts';
import { readEach } from './readEach.ts';
import { databaseId, restoreProcedures, sentName } from './restore.ts';

/**
 * Only what no version of the application sends is an error here, since devices repeat a failed upload for ever. Unknown
 * names and values are refused change by change.
 */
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
      /** Checked by `readEach`. */
      changes: z.custom<UploadChange[]>(Array.isArray),
    }),
  ),
});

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
  for (const { changes } of input.transactions) await readEach(sentChange, changes, signal);
  for (const transaction of input.transactions) {
    const answer = await uploadInSteps(ctx.services, ctx.session.userId, transaction, signal, ctx.upload);
    for (const one of answer) refused.push(one);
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

import { z } from 'zod';
import { fileId, ownFile } from '../objects/fileAccess.ts';
import type { UploadPlan } from '../objects/objects.ts';
import { router, signedIn } from './base.ts';

/** Whose the file is: the clinic's, or without one the caller's own. */
const file = z.object({ fileId, organizationId: z.string().optional() });
const upload = file.extend({ uploadId: z.string().max(1000) });

/** The way of a file into the object storage. Its row may come later. */
export const uploadsRouter = router({
  init: signedIn
    .input(file.extend({ sizeBytes: z.number().int().positive(), contentType: z.string().max(200) }))
    .mutation(
      ({ ctx, input }): Promise<UploadPlan> =>
        ctx.services.objects.planUpload(ownFile(ctx.services, ctx.session.userId, input), input, ctx.origin),
    ),

  complete: signedIn
    .input(upload)
    .mutation(({ ctx, input }) =>
      ctx.services.objects.completeUpload(ownFile(ctx.services, ctx.session.userId, input), input.uploadId),
    ),

  abort: signedIn
    .input(upload)
    .mutation(({ ctx, input }) =>
      ctx.services.objects.abortUpload(ownFile(ctx.services, ctx.session.userId, input), input.uploadId),
    ),
});

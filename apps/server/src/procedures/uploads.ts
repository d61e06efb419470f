import { z } from 'zod';
import { takeRoom } from '../objects/takeRoom.ts';
import { router } from './base.ts';
import { sentFile } from './files.ts';

const upload = z.object({ uploadId: z.string().max(1000) });

/** The way of a file into the object storage. */
export const uploadsRouter = router({
  init: sentFile
    .input(
      z.object({
        sizeBytes: z.number().int().positive(),
        contentType: z.string().max(200),
        /** Asked for once larger ones were refused on their way. */
        inSmallParts: z.boolean().optional(),
      }),
    )
    .mutation(({ ctx: { services, session, file, origin }, input }) => {
      takeRoom(services, session.userId, file, input.sizeBytes);
      return services.objects.planUpload(file, input, origin);
    }),

  complete: sentFile
    .input(upload)
    .mutation(({ ctx, input }) => ctx.services.objects.completeUpload(ctx.file, input.uploadId)),

  abort: sentFile
    .input(upload)
    .mutation(({ ctx, input }) => ctx.services.objects.abortUpload(ctx.file, input.uploadId)),
});

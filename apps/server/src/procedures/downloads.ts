/*
 * Signs a download URL for a file that `seenFile` lets the caller see.
 */
import { router } from './base.ts';
import { seenFile } from './files.ts';

export const downloadsRouter = router({
  sign: seenFile.mutation(async ({ ctx }) => ({ url: await ctx.services.objects.signDownload(ctx.file, ctx.origin) })),
});

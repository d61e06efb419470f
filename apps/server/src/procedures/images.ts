import { z } from 'zod';
import { router } from './base.ts';
import { seenFile } from './files.ts';

export const imagesRouter = router({
  /** A picture at least as wide as asked for, unless the original is narrower. */
  sign: seenFile
    .input(z.object({ width: z.number().positive(), quality: z.number().min(1).max(100) }))
    .mutation(async ({ ctx, input }) => ({ url: await ctx.services.objects.signImage(ctx.file, input, ctx.origin) })),
});

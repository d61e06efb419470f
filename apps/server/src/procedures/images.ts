import { z } from 'zod';
import { fileId, readableFile } from '../objects/fileAccess.ts';
import { router, signedIn } from './base.ts';

export const imagesRouter = router({
  sign: signedIn
    .input(
      z.object({
        fileId,
        width: z.number().positive(),
        quality: z.number().min(1).max(100),
        organizationId: z.string().optional(),
      }),
    )
    .mutation(async ({ ctx, input }) => {
      const file = readableFile(ctx.services, ctx.session.userId, input);
      return { url: await ctx.services.objects.signImage(file, input, ctx.origin) };
    }),
});

import { z } from 'zod';
import { fileId, readableFile } from '../objects/fileAccess.ts';
import { router, signedIn } from './base.ts';

export const downloadsRouter = router({
  sign: signedIn.input(z.object({ fileId, organizationId: z.string().optional() })).mutation(async ({ ctx, input }) => {
    const file = readableFile(ctx.services, ctx.session.userId, input);
    return { url: await ctx.services.objects.signDownload(file, ctx.origin) };
  }),
});

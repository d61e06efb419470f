import type { UpdatePolicy } from '@quorvelane/domain/clientCapabilities';
import { z } from 'zod';
import { router, signedIn } from './base.ts';

export const appUpdatesRouter = router({
  policy: signedIn
    .input(z.object({ channel: z.string().max(100) }).optional())
    .query((): UpdatePolicy => ({ level: 'none', missing: [] })),
});

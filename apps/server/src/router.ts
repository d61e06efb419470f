import { router } from './procedures/base.ts';
import { powersyncRouter } from './procedures/powersync.ts';
import { syncRouter } from './procedures/sync.ts';

/** All procedure families of /trpc, one a line; the application imports only the type. */
export const appRouter = router({
  powersync: powersyncRouter,
  sync: syncRouter,
});

export type AppRouter = typeof appRouter;

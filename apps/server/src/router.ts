import { accountRouter } from './procedures/account.ts';
import { router } from './procedures/base.ts';
import { powersyncRouter } from './procedures/powersync.ts';
import { publicAlertsRouter } from './procedures/publicAlerts.ts';
import { syncRouter } from './procedures/sync.ts';

/** All procedure families of /trpc, one a line; the application imports only the type. */
export const appRouter = router({
  account: accountRouter,
  powersync: powersyncRouter,
  publicAlerts: publicAlertsRouter,
  sync: syncRouter,
});

export type AppRouter = typeof appRouter;

import { router } from './procedures/base.ts';

/** All procedure families of /trpc, one a line; the application imports only the type. */
export const appRouter = router({});

export type AppRouter = typeof appRouter;

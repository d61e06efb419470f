/*
 * Ties tRPC's React context to the server's router through a type import, which leaves no trace at
 * run time.
 */
import type { AppRouter } from '@quorvelane/server/router';
import { createTRPCContext } from '@trpc/tanstack-react-query';

export const { TRPCProvider, useTRPC } = createTRPCContext<AppRouter>();

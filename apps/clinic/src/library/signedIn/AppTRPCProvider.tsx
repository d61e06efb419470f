import { QueryClientProvider } from '@tanstack/react-query';
import type { ReactNode } from 'react';
import { trpc } from '../api/trpc';
import { queryClient } from './queryClient';
import { TRPCProvider } from './useTRPC';

/** Gives the screens beneath it the typed API client and the one cache of its answers. */
export function AppTRPCProvider({ children }: { children: ReactNode }) {
  return (
    <QueryClientProvider client={queryClient}>
      <TRPCProvider trpcClient={trpc} queryClient={queryClient}>
        {children}
      </TRPCProvider>
    </QueryClientProvider>
  );
}

import { TRPCClientError } from '@trpc/client';

/** The code with which the server refused a call, such as "FORBIDDEN"; undefined for every other failure. */
export const refusalCode = (error: unknown): string | undefined => {
  const code: unknown = error instanceof TRPCClientError ? error.data?.code : undefined;
  return typeof code === 'string' ? code : undefined;
};

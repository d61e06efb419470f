import { TRPCClientError } from '@trpc/client';

/** Whether a call failed because the server could not be reached: it has said nothing. */
export const isUnanswered = (error: unknown) => error instanceof TRPCClientError && !error.data;

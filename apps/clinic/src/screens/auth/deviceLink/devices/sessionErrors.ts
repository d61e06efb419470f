import { TRPCClientError } from '@trpc/client';
import { refusalCode } from '#/library/api/refusalCode';

/** Whether the server answered with an error, rather than not at all. */
export const isServerRefusal = (error: unknown): boolean => error instanceof TRPCClientError && Boolean(error.data);

/** Why a call about sessions demands a second factor first; null if it doesn't. Only the error's code tells. */
export const stepUpReason = (error: unknown) => {
  const code = refusalCode(error);
  if (code === 'FORBIDDEN') return 'mfa_required';
  return code === 'PRECONDITION_REQUIRED' ? 'mfa_stale' : null;
};

/** The user cancelled the request for a second factor, and needs no message about it. */
export class StepUpCancelledError extends Error {
  override name = 'StepUpCancelledError';
  constructor() {
    super('step-up cancelled');
  }
}

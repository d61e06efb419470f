import { TRPCClientError } from '@trpc/client';
import { refusalCode } from '#/library/api/refusalCode';

/** The server has answered, and refused. */
export const isServerRefusal = (error: unknown): boolean => error instanceof TRPCClientError && Boolean(error.data);

/** Why the calls about sessions want a second factor first: they say it by their code alone. */
export const stepUpReason = (error: unknown) => {
  const code = refusalCode(error);
  if (code === 'FORBIDDEN') return 'mfa_required';
  return code === 'PRECONDITION_REQUIRED' ? 'mfa_stale' : null;
};

/** The user chose not to prove who they are; there is nothing to tell them. */
export class StepUpCancelledError extends Error {
  override name = 'StepUpCancelledError';
  constructor() {
    super('step-up cancelled');
  }
}

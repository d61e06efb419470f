import type { AuthError } from '@supabase/auth-js';
import { TRPCClientError } from '@trpc/client';

type AssuranceReason = 'mfa_required' | 'mfa_stale';
export type StepUpRequest = { reason?: string };
type Ask = (request: StepUpRequest) => Promise<boolean>;

/** The user chose not to prove who they are; there is nothing to tell them. */
export class StepUpDismissedError extends Error {
  override name = 'StepUpDismissedError';
  constructor() {
    super('step-up dismissed');
  }
}

/** Why the server wants to see a second factor first, if that is its reason. */
export const assuranceReasonOf = (error: unknown): AssuranceReason | null => {
  const reason = error instanceof TRPCClientError ? error.data?.assuranceReason : null;
  return reason === 'mfa_required' || reason === 'mfa_stale' ? reason : null;
};

const askers: Ask[] = [];
let pending: Promise<boolean> | undefined;

/** Tells that `ask` can show the challenge; the answer ends that. */
export const offerStepUp = (ask: Ask) => {
  askers.push(ask);
  return () => {
    askers.splice(askers.indexOf(ask), 1);
  };
};

export const isStepUpChallengeAvailable = () => askers.length > 0;

/** Asks for a second factor: true once it was shown. Who asks meanwhile gets the same answer. */
export const requestStepUp = (request: StepUpRequest = {}): Promise<boolean> => {
  pending ??= (askers.at(-1)?.(request) ?? Promise.resolve(false)).finally(() => {
    pending = undefined;
  });
  return pending;
};

/** Does something that the server may want a fresh second factor for. */
export const withStepUp = async <Result>(operation: () => Promise<Result>, reason?: string): Promise<Result> => {
  try {
    return await operation();
  } catch (error) {
    if (!assuranceReasonOf(error)) throw error;
    if (!(await requestStepUp({ reason }))) throw new StepUpDismissedError();
    return operation();
  }
};

/** The same for a change of the account, where the sign-in service answers with its refusal. */
export const changeWithStepUp = async <Answer extends { error: AuthError | null }>(
  change: () => Promise<Answer>,
  reason?: string,
): Promise<Answer> => {
  const answer = await change();
  const isAskedFor = answer.error?.code === 'reauthentication_needed';
  return isAskedFor && (await requestStepUp({ reason })) ? change() : answer;
};

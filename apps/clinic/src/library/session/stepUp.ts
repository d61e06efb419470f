import type { AuthError } from '@supabase/auth-js';
import { TRPCClientError } from '@trpc/client';

type AssuranceReason = 'mfa_required' | 'mfa_stale';
export type StepUpRequest = { reason?: string };
type ShowChallenge = (request: StepUpRequest) => Promise<boolean>;

/** Thrown when the user closes the challenge for the second factor. It needs no message. */
export class StepUpDismissedError extends Error {
  override name = 'StepUpDismissedError';
  constructor() {
    super('step-up dismissed');
  }
}

/** Why the server demands a second factor; null if it refused for another reason. */
export const assuranceReasonOf = (error: unknown): AssuranceReason | null => {
  const reason = error instanceof TRPCClientError ? error.data?.assuranceReason : null;
  return reason === 'mfa_required' || reason === 'mfa_stale' ? reason : null;
};

const challenges: ShowChallenge[] = [];
let pending: Promise<boolean> | undefined;

/** Registers a function that can show the challenge for the second factor; returns its remover. */
export const offerStepUp = (showChallenge: ShowChallenge) => {
  challenges.push(showChallenge);
  return () => {
    challenges.splice(challenges.indexOf(showChallenge), 1);
  };
};

export const isStepUpChallengeAvailable = () => challenges.length > 0;

/** Asks for a second factor; resolves to whether it was verified. Calls that come meanwhile share the answer. */
export const requestStepUp = (request: StepUpRequest = {}): Promise<boolean> => {
  pending ??= (challenges.at(-1)?.(request) ?? Promise.resolve(false)).finally(() => {
    pending = undefined;
  });
  return pending;
};

/** Runs an operation and, if the server demands a second factor for it, asks for that and runs it once more. */
export const withStepUp = async <Result>(operation: () => Promise<Result>, reason?: string): Promise<Result> => {
  try {
    return await operation();
  } catch (error) {
    if (!assuranceReasonOf(error)) throw error;
    if (!(await requestStepUp({ reason }))) throw new StepUpDismissedError();
    return operation();
  }
};

/** `withStepUp` for changes of the account: there the sign-in service returns its refusal instead of throwing it. */
export const changeWithStepUp = async <Answer extends { error: AuthError | null }>(
  change: () => Promise<Answer>,
  reason?: string,
): Promise<Answer> => {
  const answer = await change();
  const isAskedFor = answer.error?.code === 'reauthentication_needed';
  return isAskedFor && (await requestStepUp({ reason })) ? change() : answer;
};

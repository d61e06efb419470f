import { retryAfterSecondsOf } from '@quorvelane/domain/permissions/inviteCodes';
import { TRPCClientError } from '@trpc/client';
import { UserFacingError } from '../utils/UserFacingError';
import { NO_ANSWER } from './api/isUnanswered';
import { isStorageFullError } from './files/classifyStorageError';
import { tooManyTriesMessage } from './tooManyTries';

/** The error's own sentence for the user, if it has one: a `UserFacingError` has, and some refusals of the server. */
export const userMessageOf = (error: unknown): string | undefined => {
  const seconds = error instanceof TRPCClientError ? retryAfterSecondsOf(error) : undefined;
  if (seconds) return tooManyTriesMessage(seconds);
  const isForUser = error instanceof UserFacingError || (error instanceof TRPCClientError && error.data?.isUserFacing);
  return isForUser ? error.message : undefined;
};

/**
 * Says what became of something that failed, and why. An error for the user says both; a technical one is only added to
 * the outcome, for whoever is asked for help.
 */
export const explainFailure = (error: unknown, outcome: string): string => {
  if (isStorageFullError(error)) return `${outcome}: لا توجد مساحة كافية على هذا الجهاز.`;
  const reason = (error instanceof Error && error.message) || 'Unknown error';
  if (reason === NO_ANSWER) return `${outcome}: ${reason}`;
  return userMessageOf(error) ?? `${outcome}، ويمكن إعادة المحاولة. (${reason})`;
};

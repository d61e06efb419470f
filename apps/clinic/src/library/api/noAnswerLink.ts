import type { AppRouter } from '@quorvelane/server/router';
import type { TRPCLink } from '@trpc/client';
import { tap } from '@trpc/server/observable';
import { isUnanswered, NO_ANSWER } from './isUnanswered';

/** Gives unanswered calls a message that screens can show. The original error is still the `cause`. */
export const noAnswerLink: TRPCLink<AppRouter> =
  () =>
  ({ op, next }) =>
    next(op).pipe(
      tap({
        error: (error) => {
          if (isUnanswered(error) && !op.signal?.aborted) error.message = NO_ANSWER;
        },
      }),
    );

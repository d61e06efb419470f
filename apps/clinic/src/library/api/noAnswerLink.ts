import type { AppRouter } from '@quorvelane/server/router';
import type { TRPCLink } from '@trpc/client';
import { tap } from '@trpc/server/observable';
import { isUnanswered, NO_ANSWER } from './isUnanswered';

/** Screens show what a failed call says. What really happened is still its `cause`. */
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

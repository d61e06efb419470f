import type { AppRouter } from '@quorvelane/server/router';
import type { TRPCLink } from '@trpc/client';
import { tap } from '@trpc/server/observable';
import { assuranceReasonOf, isStepUpChallengeAvailable, requestStepUp } from '../session/stepUp';

/** Asks for a second factor when the server refuses a call without it. The call fails; only queries are repeated. */
export const assuranceLink: TRPCLink<AppRouter> =
  () =>
  ({ op, next }) =>
    next(op).pipe(
      tap({
        error: (error) => {
          if (assuranceReasonOf(error) !== 'mfa_required' || !isStepUpChallengeAvailable()) return;
          requestStepUp({ reason: 'لعرض بيانات العيادة' }).catch(() => {});
        },
      }),
    );

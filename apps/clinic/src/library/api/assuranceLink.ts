import type { AppRouter } from '@quorvelane/server/router';
import type { TRPCLink } from '@trpc/client';
import { tap } from '@trpc/server/observable';
import { assuranceReasonOf, isStepUpChallengeAvailable, requestStepUp } from '../session/stepUp';

/** Opens the challenge for whatever needs a second factor. The refused call still fails; its screen asks again. */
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

import { Suspense, useEffect } from 'react';
import { promiseRender } from '#/components/layers/promiseRender';
import { lazyPart } from '#/components/lazyPart';
import { assuranceReasonOf, offerStepUp } from '#/library/session/stepUp';
import { queryClient } from '#/library/signedIn/queryClient';

// Loaded on demand: few people meet the challenge, and it brings a library for forms along.
const load = async () => ({ default: (await import('./StepUpChallenge')).StepUpChallenge });
const [askForSecondFactor, ChallengeHost] = promiseRender(lazyPart(load));

const refetchRefusedQueries = () =>
  queryClient.refetchQueries({ predicate: ({ state }) => assuranceReasonOf(state.error) !== null });

/** Shows the challenge whenever one is requested. It is mounted once, beside the signed-in screens. */
export function StepUpChallengeModal() {
  useEffect(
    () =>
      offerStepUp(async (request) => {
        await load();
        const isVerified = (await askForSecondFactor(request)) ?? false;
        if (isVerified) void refetchRefusedQueries();
        return isVerified;
      }),
    [],
  );
  return (
    <Suspense fallback={null}>
      <ChallengeHost />
    </Suspense>
  );
}

import { Suspense, useEffect } from 'react';
import { promiseRender } from '#/components/layers/promiseRender';
import { lazyPart } from '#/components/lazyPart';
import { assuranceReasonOf, offerStepUp } from '#/library/session/stepUp';
import { queryClient } from '#/library/signedIn/queryClient';

// Few people meet the challenge, and it brings forms along: no start waits for it.
const load = async () => ({ default: (await import('./StepUpChallenge')).StepUpChallenge });
const [askForSecondFactor, ChallengeHost] = promiseRender(lazyPart(load));

const readAgainWhatWasRefused = () =>
  queryClient.refetchQueries({ predicate: ({ state }) => assuranceReasonOf(state.error) !== null });

/** Where the challenge appears; stands once among the signed-in screens. */
export function StepUpChallengeModal() {
  useEffect(
    () =>
      offerStepUp(async (request) => {
        await load();
        const isVerified = (await askForSecondFactor(request)) ?? false;
        if (isVerified) void readAgainWhatWasRefused();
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

/*
 * Answers requests for a second factor by showing the challenge, then reads again the queries that
 * had failed for want of it.
 */
import { useEffect } from 'react';
import { promiseRender } from '../../components/layers/promiseRender';
import { assuranceReasonOf, offerStepUp } from '../../library/session/stepUp';
import { queryClient } from '../../library/signedIn/queryClient';
import { StepUpChallenge } from './StepUpChallenge';

const [askForSecondFactor, ChallengeHost] = promiseRender(StepUpChallenge);

const readAgainWhatWasRefused = () =>
  queryClient.refetchQueries({ predicate: ({ state }) => assuranceReasonOf(state.error) !== null });

/** Where the challenge appears; stands once among the signed-in screens. */
export function StepUpChallengeModal() {
  // Hands back what offerStepUp returns as the effect's cleanup.
  useEffect(
    () =>
      offerStepUp(async (request) => {
        // A challenge that ends without an answer counts as not verified.
        const isVerified = (await askForSecondFactor(request)) ?? false;
        // Not awaited, so the requester needn't wait for the refetch.
        if (isVerified) void readAgainWhatWasRefused();
        return isVerified;
      }),
    [],
  );
  return <ChallengeHost />;
}

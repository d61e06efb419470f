import { useEffect } from 'react';
import { promiseRender } from '../../components/layers/promiseRender';
import { offerStepUp } from '../../library/session/stepUp';
import { StepUpChallenge } from './StepUpChallenge';

const [askForSecondFactor, ChallengeHost] = promiseRender(StepUpChallenge);

/** Where the challenge appears; stands once among the signed-in screens. */
export function StepUpChallengeModal() {
  useEffect(() => offerStepUp(async (request) => (await askForSecondFactor(request)) ?? false), []);
  return <ChallengeHost />;
}

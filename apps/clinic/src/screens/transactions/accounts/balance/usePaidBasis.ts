import type { Observable } from '@legendapp/state';
import { useValue } from '@legendapp/state/react';
import { useTracking } from '#/library/tracking/useTracking';

/** Whether what was paid belongs to the period in which it was paid, or to that of the work it pays for. */
export type PaidBasis = 'paidAt' | 'work';
export type PaidBasisPreference = { basis?: PaidBasis };

const basisOf = (preference: PaidBasisPreference): PaidBasis => (preference.basis === 'paidAt' ? 'paidAt' : 'work');

type Options = {
  isChoiceEnabled: boolean;
  /** Used while the choice is disabled. */
  fixedBasis: PaidBasis;
  /** The usage event of a change. */
  event: string;
};

/** How the cards of an account count what was paid in a period. */
export const usePaidBasis = (
  preference$: Observable<PaidBasisPreference>,
  { isChoiceEnabled, fixedBasis, event }: Options,
) => {
  const { trackEvent } = useTracking();
  const chosen = basisOf(useValue(preference$));
  const setPaidBasis = (basis: PaidBasis) => {
    if (basis === basisOf(preference$.peek())) return;
    preference$.set({ basis });
    trackEvent(event, { basis });
  };
  return { isChoiceEnabled, paidBasis: isChoiceEnabled ? chosen : fixedBasis, setPaidBasis };
};

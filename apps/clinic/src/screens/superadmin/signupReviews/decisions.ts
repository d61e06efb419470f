import { UserFacingError } from '#/utils/UserFacingError';
import type { LayerState } from '../bans/BanDecisionLayer';

export const DECIDE = { on: 'signup_reviews', action: 'decide' } as const;

export type DecisionProps = LayerState & {
  /** Whom the decision concerns, and what they are called in its title. */
  target: { userIds: string[]; label: string };
  onDecided: () => void;
};

/** A decision counts as taken where it held for one account at least. */
export const demandAny = (decided: readonly string[], failed: readonly { message: string }[]) => {
  const [refusal] = failed;
  if (decided.length === 0 && refusal) throw new UserFacingError(refusal.message);
};

import { UserFacingError } from '#/utils/UserFacingError';
import type { LayerState } from '../bans/BanDecisionLayer';

export const DECIDE = { on: 'signup_reviews', action: 'decide' } as const;

export type DecisionProps = LayerState & {
  /** The accounts that the decision concerns, and their name in its title. */
  target: { userIds: string[]; label: string };
  onDecided: () => void;
};

/** Throws if a decision failed for all accounts. If it held for at least one, it counts as made. */
export const demandAny = (decided: readonly string[], failed: readonly { message: string }[]) => {
  const [refusal] = failed;
  if (decided.length === 0 && refusal) throw new UserFacingError(refusal.message);
};

import { factorsOf } from '../auth/secondFactors/factors.ts';
import type { Session } from '../auth/sessions.ts';
import type { Services } from '../services.ts';
import { ApiError } from './ApiError.ts';

const RECENTLY_SECONDS = 10 * 60;
const SECOND_FACTORS = ['totp', 'mfa/phone', 'mfa/webauthn'];

/** Some parts of the application go by the error's code, others by `assuranceReason`: both say the same. */
export const secondFactorNeeded = (reason: 'mfa_required' | 'mfa_stale') =>
  new ApiError(reason === 'mfa_stale' ? 'PRECONDITION_REQUIRED' : 'FORBIDDEN', { assuranceReason: reason });

type Shown = readonly { method: string; timestamp: number }[];

export const hasRecentFactor = (amr: Shown, seconds: number): boolean => {
  const now = Date.now() / 1000;
  return amr.some(({ method, timestamp }) => SECOND_FACTORS.includes(method) && now - timestamp <= seconds);
};

/** Refuses whoever has a second factor and has not shown it lately: a device may lie open on a desk. */
export const requireRecentFactor = ({ store }: Pick<Services, 'store'>, { userId, amr }: Session): void => {
  if (!factorsOf(store).hasVerified(userId)) return;
  if (!hasRecentFactor(amr, RECENTLY_SECONDS)) throw secondFactorNeeded('mfa_stale');
};

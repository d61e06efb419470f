import type { OnboardingPath } from '../form/onboardingForm';

/** The clinics that are to be set up next. An empty list stands for all clinics that the user has joined. */
export type PendingHandoff = { path: OnboardingPath; organizationIds: string[] };

const byUser = new Map<string, PendingHandoff>();

/** The set-up to which each user is being led. It isn't stored: after a restart, the server knows it. */
export const pendingHandoffs = {
  get: (userId: string) => byUser.get(userId),
  set: (userId: string, handoff: PendingHandoff) => void byUser.set(userId, handoff),
  clear: (userId: string) => void byUser.delete(userId),
};

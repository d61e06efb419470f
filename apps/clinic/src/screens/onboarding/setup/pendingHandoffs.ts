import type { OnboardingPath } from '../form/onboardingForm';

/** Whose clinics are to be set up next. None for those who joined: all of theirs. */
export type PendingHandoff = { path: OnboardingPath; organizationIds: string[] };

const byUser = new Map<string, PendingHandoff>();

/** Where each user is being led from their first steps. A restart forgets it: the server knows then. */
export const pendingHandoffs = {
  get: (userId: string) => byUser.get(userId),
  set: (userId: string, handoff: PendingHandoff) => void byUser.set(userId, handoff),
  clear: (userId: string) => void byUser.delete(userId),
};

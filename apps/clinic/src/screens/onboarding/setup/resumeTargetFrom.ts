import type { OnboardingPath } from '../form/onboardingForm';

/** What the server knows of a user's first steps. */
type OnboardingStateAnswer = {
  hasSavedName: boolean;
  memberships: readonly {
    organizationId: string;
    completed: boolean;
    /** Null when that isn't known. */
    createdByMe?: boolean | null;
    roles: readonly string[];
  }[];
};

export type OnboardingResumeTarget = { path: OnboardingPath; organizationIds: string[] };

/** The clinics that are still to be set up: the user's own one, or else those that they joined. */
export const resumeTargetFrom = (answer: OnboardingStateAnswer | undefined): OnboardingResumeTarget | null => {
  const unfinished = answer?.memberships.filter(({ completed }) => !completed) ?? [];
  if (unfinished.length === 0) return null;
  const own = unfinished.find(({ createdByMe, roles }) => createdByMe ?? roles.includes('owner'));
  return own
    ? { path: 'own', organizationIds: [own.organizationId] }
    : { path: 'invited', organizationIds: unfinished.map(({ organizationId }) => organizationId) };
};

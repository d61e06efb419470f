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
    name?: string | null;
    isWithoutPlace?: boolean;
    description?: string | null;
  }[];
};

/** A clinic that an operator has opened for its owner, who still has to say where it is. */
export type SketchedClinic = { name: string; description: string };

export type OnboardingResumeTarget = {
  path: OnboardingPath;
  organizationIds: string[];
  sketch?: SketchedClinic;
};

/** The clinics that are still to be set up: the user's own one, or else those that they joined. */
export const resumeTargetFrom = (answer: OnboardingStateAnswer | undefined): OnboardingResumeTarget | null => {
  const unfinished = answer?.memberships.filter(({ completed }) => !completed) ?? [];
  if (unfinished.length === 0) return null;
  const own = unfinished.find(({ createdByMe, roles }) => createdByMe ?? roles.includes('owner'));
  if (!own) return { path: 'invited', organizationIds: unfinished.map(({ organizationId }) => organizationId) };
  const { organizationId, isWithoutPlace, roles, name, description } = own;
  const isSketch = isWithoutPlace && roles.includes('owner');
  return {
    path: 'own',
    organizationIds: [organizationId],
    ...(isSketch && { sketch: { name: name ?? '', description: description ?? '' } }),
  };
};

import type { Href } from 'expo-router';
import type { OnboardingResumeTarget } from './resumeTargetFrom';

/** Where clinics are set up that somebody opened or joined. */
export const setupHref = ({ path, organizationIds }: OnboardingResumeTarget) =>
  `/setup?path=${path}&org=${organizationIds.join(',')}` as Href;

import type { Href } from 'expo-router';
import type { OnboardingResumeTarget } from './resumeTargetFrom';

/** The address at which these clinics are set up. */
export const setupHref = ({ path, organizationIds }: OnboardingResumeTarget) =>
  `/setup?path=${path}&org=${organizationIds.join(',')}` as Href;

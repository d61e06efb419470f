import type { Href } from 'expo-router';
import type { OnboardingResumeTarget } from './resumeTargetFrom';

/** The address at which these clinics are set up, or described first. */
export const setupHref = ({ path, organizationIds, sketch }: OnboardingResumeTarget) =>
  (sketch ? '/get-started' : `/setup?path=${path}&org=${organizationIds.join(',')}`) as Href;

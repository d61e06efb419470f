import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { useTRPC } from '#/library/signedIn/useTRPC';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { useNullableUser } from '#/library/user/userContext';
import { type OnboardingResumeTarget, resumeTargetFrom } from './resumeTargetFrom';

type OnboardingResume = {
  isPending: boolean;
  /** The clinics whose set-up has to go on; null also while that isn't known. */
  target: OnboardingResumeTarget | null;
  /** The server has answered: only then does "no target" mean that everything is set up. */
  isAnswered: boolean;
};

type Options = {
  /** Asks also while no clinic is on this device: a large one may still be on its way. */
  isClinicAwaited?: boolean;
};

/** Whether a set-up that was begun has to go on, for somebody with a clinic. */
export const useOnboardingResume = ({ isClinicAwaited = false }: Options = {}): OnboardingResume => {
  const { userId, onboardingCompleted } = useNullableUser();
  const hasClinic = useNullableOrganization().allOrganizations.length > 0;
  const isAsked = Boolean(userId) && !onboardingCompleted && (hasClinic || isClinicAwaited);
  const { data, isLoading, isError } = useQuery(
    // Not cached: an answer from before the user joined a clinic would keep them from its first steps.
    useTRPC().onboarding.state.queryOptions(undefined, { enabled: isAsked, gcTime: 0 }),
  );
  const answer = isAsked && !isError ? data : undefined;
  const target = useMemo(() => resumeTargetFrom(answer), [answer]);
  return { isPending: isAsked && isLoading, target, isAnswered: answer !== undefined };
};

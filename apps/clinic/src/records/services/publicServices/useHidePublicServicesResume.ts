import { useEffect } from 'react';
import { useSystem } from '#/library/data/liveQueries';
import { useNullableUser } from '#/library/user/userContext';
import { hasActiveOnboardingServices } from './hasActiveOnboardingServices';
import { startHidePublicServicesResume } from './resumePublicServices';

/** Retries pending requests to hide or show the public services. Mount it once while a user is signed in. */
export const useHidePublicServicesResume = (): void => {
  const system = useSystem();
  const { userId } = useNullableUser();
  useEffect(() => {
    if (!userId) return;
    return startHidePublicServicesResume(userId, system, {
      hasOnboardingServices: hasActiveOnboardingServices(system.db),
    });
  }, [userId, system]);
};

import { useEffect } from 'react';
import { useSystem } from '#/library/data/liveQueries';
import { useNullableUser } from '#/library/user/userContext';
import { hasActiveOnboardingServices } from './hasActiveOnboardingServices';
import { startHidePublicServicesResume } from './resumePublicServices';

/** Mounted once while somebody is signed in. */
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

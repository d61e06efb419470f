import { useNullableOrganization } from '#/library/user/organizationContext';
import { useNullableUser } from '#/library/user/userContext';

/** Whether somebody has yet to open or join a clinic, and to give a name. */
export const useInitialSetup = () => {
  const { userId, isUserFetching, profileId, isProfileFetching, onboardingCompleted } = useNullableUser();
  const { organizationId, isOrganizationsFetching } = useNullableOrganization();
  return {
    isLoading: isOrganizationsFetching || isUserFetching || isProfileFetching,
    requiresUserInitialSetup: !onboardingCompleted && !(organizationId && userId && profileId),
  };
};

import { useNullableOrganization } from '#/library/user/organizationContext';
import { useNullableUser } from '#/library/user/userContext';

/** Whether the user has not been through the first steps, and still lacks a clinic or a profile. */
export const useInitialSetup = () => {
  const { userId, isUserFetching, profileId, isProfileFetching, onboardingCompleted } = useNullableUser();
  const { organizationId, isOrganizationsFetching } = useNullableOrganization();
  return {
    isLoading: isOrganizationsFetching || isUserFetching || isProfileFetching,
    requiresUserInitialSetup: !onboardingCompleted && !(organizationId && userId && profileId),
  };
};

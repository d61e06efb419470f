import { useOrganizationMembers } from '../../../library/user/useOrganizationMembers';
import { useUser } from '../../../library/user/userContext';

/** Under which id the clinic's rows name the viewer, or null. */
export const useCurrentMemberId = (): string | null => {
  const { userId } = useUser();
  return useOrganizationMembers().find((member) => member.user_id === userId)?.id ?? null;
};

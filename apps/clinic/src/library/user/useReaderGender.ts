import { spokenGenderOf } from '@quorvelane/domain/spokenGender';
import { useQuery } from '@tanstack/react-query';
import { useSupabaseSession } from '../session/useSupabaseSession';
import { useTRPC } from '../signedIn/useTRPC';
import type { ReaderGender } from './gendered';
import { useNullableUser } from './userContext';

/** How to address the signed-in user: as the profile on this device says, or the server's until there is one. */
export const useReaderGender = (): ReaderGender => {
  const [session] = useSupabaseSession();
  const { profile, isProfileFetching } = useNullableUser();
  const isAsked = Boolean(session) && !profile && !isProfileFetching;
  const { data } = useQuery(useTRPC().profile.get.queryOptions(undefined, { retry: false, enabled: isAsked }));
  return profile ? spokenGenderOf(profile.gender) : (data?.gender ?? null);
};

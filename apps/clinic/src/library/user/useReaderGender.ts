import { spokenGenderOf } from '@quorvelane/domain/spokenGender';
import { useQuery } from '@tanstack/react-query';
import { useSupabaseSession } from '../session/useSupabaseSession';
import { useTRPC } from '../signedIn/useTRPC';
import type { ReaderGender } from './gendered';
import { useNullableUser } from './userContext';

/** How to address the signed-in user; without a network as the profile on this device says. */
export const useReaderGender = (): ReaderGender => {
  const [session] = useSupabaseSession();
  const { data } = useQuery(useTRPC().profile.get.queryOptions(undefined, { retry: false, enabled: Boolean(session) }));
  const { profile } = useNullableUser();
  return data ? data.gender : spokenGenderOf(profile?.gender);
};

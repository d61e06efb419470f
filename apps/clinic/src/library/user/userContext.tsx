import type { StoredRow } from '@quorvelane/domain/tables';
import { createContext, useContext } from 'react';

export type UserContextValue = {
  userId: string | null;
  /** The signed-in user is still being determined. */
  isUserFetching: boolean;
  profileId: string | null;
  profile: StoredRow<'user_profiles'> | null;
  isProfileFetching: boolean;
  refetchProfile: () => void;
  onboardingCompleted: boolean;
};

const UserContext = createContext<UserContextValue>({
  userId: null,
  isUserFetching: false,
  profileId: null,
  profile: null,
  isProfileFetching: false,
  refetchProfile: () => {},
  onboardingCompleted: false,
});

export const UserProvider = UserContext.Provider;

/** The user where there may be none. */
export const useNullableUser = () => useContext(UserContext);

/** The signed-in user; only for screens that stand inside the signed-in area. */
export const useUser = () => {
  const user = useNullableUser();
  if (!user.userId) throw new Error('User context not found');
  return user as UserContextValue & { userId: string };
};

import { useValue } from '@legendapp/state/react';
import { Redirect, Stack } from 'expo-router';
import type { ReactNode } from 'react';
import { StatusBar, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { needsMfaVerification } from '#/library/session/assuranceLevels';
import { explicitSignOut$, sessionExpired$ } from '#/library/session/state';
import { useSupabaseSession } from '#/library/session/useSupabaseSession';
import { SignedInProviders } from './SignedInProviders';
import { SigningOutState } from './SigningOutState';

const provideUser = ({ children }: { children: ReactNode }) => <SignedInProviders>{children}</SignedInProviders>;

/** The layout of a new user's first steps, before they have a clinic, or while it is being set up. */
export function FirstStepsLayout() {
  const [session, { isFetching }] = useSupabaseSession();
  const isLeaving = useValue(explicitSignOut$);
  // Nothing here works without the server, so an expired session leads to the sign-in. What was typed is kept for the
  // same user.
  const isExpired = useValue(sessionExpired$);
  const { top, bottom, left, right } = useSafeAreaInsets();

  if (isLeaving) return <SigningOutState />;
  if (isFetching) return null;
  if (!session) return <Redirect href="/auth" />;
  // With two-factor authentication, the password alone opens nothing.
  if (isExpired || needsMfaVerification(session)) return <Redirect href="/auth/sign-in" />;
  return (
    <View
      className="flex-1 bg-primary-800 dark:bg-primary-100"
      style={{ paddingTop: top, paddingLeft: left, paddingRight: right }}
    >
      <StatusBar barStyle="light-content" />
      <View className="flex-1 bg-background-0" style={{ paddingBottom: bottom }}>
        {/* Not around the Stack: the router must know the screen at once, or the address would be lost. */}
        <Stack screenLayout={provideUser} screenOptions={{ headerShown: false, animation: 'none' }} />
      </View>
    </View>
  );
}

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

const signIn = ({ children }: { children: ReactNode }) => <SignedInProviders>{children}</SignedInProviders>;

/** Stands around the first steps of a new user, who has no clinic yet, or one that is still being set up. */
export function FirstStepsLayout() {
  const [session, { isFetching }] = useSupabaseSession();
  const isLeaving = useValue(explicitSignOut$);
  // Nothing here works without the server. What was typed waits for the same person.
  const isExpired = useValue(sessionExpired$);
  const { top, bottom, left, right } = useSafeAreaInsets();

  if (isLeaving) return <SigningOutState />;
  if (isFetching) return null;
  if (!session) return <Redirect href="/auth" />;
  // The password alone must open nothing.
  if (isExpired || needsMfaVerification(session)) return <Redirect href="/auth/sign-in" />;
  return (
    <View
      className="flex-1 bg-primary-800 dark:bg-primary-100"
      style={{ paddingTop: top, paddingLeft: left, paddingRight: right }}
    >
      <StatusBar barStyle="light-content" />
      <View className="flex-1 bg-background-0" style={{ paddingBottom: bottom }}>
        {/* Around each screen: the router must know at once which one it is, or the address would be lost. */}
        <Stack screenLayout={signIn} screenOptions={{ headerShown: false, animation: 'none' }} />
      </View>
    </View>
  );
}

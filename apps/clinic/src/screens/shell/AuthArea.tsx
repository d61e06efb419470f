/*
 * Decides whether a visitor may see the signed-out pages, and draws the frame around them. The
 * outer component checks a running sign-out first, then the session, and redirects or renders the
 * frame. The frame stacks the notices about sign-in alerts, a failed launch, data on the device
 * and an incomplete wipe above the page, and the consent banner below it.
 */
import { useValue } from '@legendapp/state/react';
import { Redirect, Stack, usePathname } from 'expo-router';
import { Suspense, useEffect, useState } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { AlertStrip } from '#/components/AlertStrip';
import { AuthFrame, AuthScrollView } from '#/components/entry/AuthFrame';
import { lazyPart } from '#/components/lazyPart';
import { Text } from '#/components/Text';
import { consentPromptOwed$ } from '#/library/analytics/consent';
import { hasUsersOnDevice } from '#/library/data/usersOnDevice';
import { needsMfaVerification } from '#/library/session/assuranceLevels';
import { takeLaunchFailure } from '#/library/session/deepLinkAuth';
import { isPasswordRecovery } from '#/library/session/passwordRecovery';
import { explicitSignOut$, sessionExpired$ } from '#/library/session/state';
import { useSupabaseSession } from '#/library/session/useSupabaseSession';
import { AppTRPCProvider } from '#/library/signedIn/AppTRPCProvider';
import { INCOMPLETE_WIPE_MESSAGE, takeIncompleteWipeNotice } from '#/library/signOut/incompleteWipe';
import { SignInAlertsBanner } from '../auth/SignInAlertsBanner';
import { SigningOutState } from './SigningOutState';

/**
 * Loaded on demand, so both are rendered inside a Suspense boundary, and only once there is
 * something to show.
 */
const ConsentBanner = lazyPart(() => import('../auth/ConsentBanner'));
const LaunchFailure = lazyPart(() => import('./LaunchFailure'));

/** The layout of all pages for signed-out users. It redirects whoever is signed in. */
export function AuthArea() {
  const [held] = useSupabaseSession();
  const isExpired = useValue(sessionExpired$);
  const path = usePathname();
  const isLeaving = useValue(explicitSignOut$);
  // An expired session counts as none. Otherwise its holder would be redirected away from the very
  // pages on which to sign in again.
  const session = isExpired ? null : held;

  // Comes before the redirects, so a session that still exists during the sign-out sends nobody
  // elsewhere.
  if (isLeaving) return <SigningOutState />;

  if (session && needsMfaVerification(session)) {
    // Nested on purpose: if the path were part of the outer condition, a session without its
    // second factor would reach the next branch while on the sign-in page, and be sent to "/".
    if (path !== '/auth/sign-in') return <Redirect href="/auth/sign-in" />;
  } else if (session && !path.startsWith('/auth/reset-password')) {
    // A recovery session leads to the page for a new password. That page is exempt above, or it
    // would redirect to itself.
    return <Redirect href={isPasswordRecovery(session) ? '/auth/reset-password' : '/'} />;
  }

  return (
    <AppTRPCProvider>
      <Frame />
    </AppTRPCProvider>
  );
}

function Frame() {
  const isConsentOwed = useValue(consentPromptOwed$);
  const { top } = useSafeAreaInsets();
  // Stays false until the notice has been read. Once true, it replaces the strip that promises the
  // data will come back, since the two would contradict each other.
  const [isWipeIncomplete, setIsWipeIncomplete] = useState(false);
  // Not followed: a sign-in that still lacks its second factor opens a database, too.
  const [isDataHere] = useState(hasUsersOnDevice);
  const [launchFailure, setLaunchFailure] = useState<unknown>();
  // Runs once when the frame mounts. Both reads are asynchronous, so the page appears first and
  // the notices may follow.
  useEffect(() => {
    void takeIncompleteWipeNotice().then(setIsWipeIncomplete);
    void takeLaunchFailure().then(setLaunchFailure);
  }, []);
  return (
    <View className="flex-1 bg-background-0" style={{ paddingTop: top }}>
      <SignInAlertsBanner />
      {Boolean(launchFailure) && (
        <Suspense>
          <LaunchFailure failure={launchFailure} />
        </Suspense>
      )}
      {isDataHere && !isWipeIncomplete && (
        <AlertStrip
          level="info"
          message="على هذا الجهاز بيانات عيادة، قد لا يكون بعضها على الخادم. تعود كما هي بعد تسجيل الدخول بالحساب نفسه."
          testID="data-on-device"
        />
      )}
      {isWipeIncomplete && (
        <Text role="alert" className="bg-warning-100 px-4 py-3 text-sm text-warning-900">
          {INCOMPLETE_WIPE_MESSAGE}
        </Text>
      )}
      <AuthFrame>
        <Stack
          screenOptions={{ headerShown: false, animation: 'none' }}
          screenLayout={({ children }) => (
            <AuthScrollView>
              {children}
              {/* On phones, the page's end could not be scrolled out from under the banner otherwise. */}
              {isConsentOwed && <View className="h-44 md:hidden" />}
            </AuthScrollView>
          )}
        />
      </AuthFrame>
      {isConsentOwed && (
        <Suspense>
          <ConsentBanner />
        </Suspense>
      )}
    </View>
  );
}

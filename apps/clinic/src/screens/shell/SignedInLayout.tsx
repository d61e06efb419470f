import { useValue } from '@legendapp/state/react';
import { type Href, Redirect, Stack, usePathname, useRouter } from 'expo-router';
import CloudOff from 'lucide-react-native/icons/cloud-off';
import { memo, type ReactNode, Suspense, useEffect, useLayoutEffect } from 'react';
import { StatusBar, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { ErrorBoundary } from '#/components/boundaries/ErrorBoundary';
import { lazyPage } from '#/components/boundaries/lazyPage';
import { ThemedSuspenseAndErrorBoundary } from '#/components/boundaries/ThemedSuspenseAndErrorBoundary';
import { CoveredScreen } from '#/components/layers/CoveredScreen';
import { lazyFunctions, lazyPart } from '#/components/lazyPart';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { useAskAndSignOut } from '#/components/signOut/useAskAndSignOut';
import { useIsAtRest } from '#/components/useIsAtRest';
import { isServerRestored$ } from '#/library/data/restore/restoreServer';
import { registerServiceWorker } from '#/library/installOrUpdate/web/webOta';
import { DataScaleMeter, QueryTimingReporter } from '#/library/lists/usage/QueryTimingReporter';
import { needsMfaVerification } from '#/library/session/assuranceLevels';
import { rememberPlace } from '#/library/session/placeAfterSignIn';
import { deepLinkAuthPending$, explicitSignOut$, sessionExpired$ } from '#/library/session/state';
import { useSupabaseSession } from '#/library/session/useSupabaseSession';
import { AppTRPCProvider } from '#/library/signedIn/AppTRPCProvider';
import { noteSignOut, waitForSignOut } from '#/library/signOut/interruptedSignOut';
import { authenticatedAppReady$ } from '#/library/startup/authenticatedAppReady';
import { SupportContextBridge } from '#/library/support/session/SupportContextBridge';
import { SupportDbProvider } from '#/library/support/store/SupportDbProvider';
import { lastKnownDeletionSchedule$, mayForgetAccount } from '#/library/user/accountDeletion';
import { forReader, gendered } from '#/library/user/gendered';
import { settleInviteVisit } from '#/library/user/inviteVisit';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { useIsBanned } from '#/library/user/useIsBanned';
import { useReaderGender } from '#/library/user/useReaderGender';
import { TermsOfServiceBanner } from '../account/TermsOfServiceBanner';
import { useSettingsAsModal } from '../account/useSettingsAsModal';
import { IncomingShare } from './IncomingShare';
import { QuickActionHandler } from './QuickActionHandler';
import { ShellBackdrop } from './ShellBackdrop';
import { SignedInProviders } from './SignedInProviders';
import { SigningOutState } from './SigningOutState';
import { SystemAlertsBanner } from './SystemAlertsBanner';
import { TabBar } from './tabBar/TabBar';
import { useTabBarMode } from './tabBar/useTabBarMode';
import { useFirstSteps } from './useFirstSteps';
import { usePlace } from './usePlace';
import { useTellOfLostClinic } from './useTellOfLostClinic';

const BannedState = lazyPage(async () => ({ default: (await import('../auth/BannedState')).BannedState }));
const AccountDeletionBanner = lazyPart(() => import('./AccountDeletionBanner'));
const DeviceFullBanner = lazyPart(() => import('./DeviceFullBanner'));
const InstallAppBanner = lazyPart(() => import('./install/InstallAppBanner'));
const SessionExpiredBanner = lazyPart(() => import('./SessionExpiredBanner'));
const ServerRestoredBanner = lazyPart(() => import('./ServerRestoredBanner'));
const RefusedChangesBanner = lazyPart(() => import('./RefusedChangesBanner'));
const InterruptedFilesBanner = lazyPart(() => import('#/records/documents/adding/InterruptedFilesBanner'));
const OrgPendingDeletionBanner = lazyPart(() => import('./OrgPendingDeletionBanner'));
const WalletTotalsKeeper = lazyPart(() => import('../transactions/wallets/WalletTotalsKeeper'));
const StorageTelemetry = lazyPart(() => import('#/library/files/storage/StorageTelemetry'));
const HidePublicServicesResume = lazyPart(() => import('#/records/services/publicServices/HidePublicServicesResume'));
const UpdateChecks = lazyPart(() => import('./UpdateChecks'));
const WhatsNewLayer = lazyPart(() => import('../whatsNew/WhatsNewLayer'));
const UpdatePrompts = lazyPart(() => import('../updates/UpdatePrompts'));
const useSupportStore = lazyFunctions(() => import('#/library/support/store/openSupportDb'));
const LARGEST_TABLES = ['patient_profiles', 'patient_appointments', 'treatments', 'transactions'] as const;

/** Memoised, since the layout renders with each new address, and would render everything in here again. */
const Clinic = memo(() => (
  <Frame>
    <SignedInProviders>
      <QueryTimingReporter />
      <SupportContextBridge />
      <Support>
        <AppShell />
      </Support>
      <QuickActionHandler />
      <IncomingShare />
      <OnceAtRest />
    </SignedInProviders>
  </Frame>
));

/**
 * Provides the store of the support chat, whose new answers are shown on every page. It is opened after the start,
 * unless the support page itself is open.
 */
function Support({ children }: { children: ReactNode }) {
  const isAtRest = useIsAtRest();
  const isOpen = usePathname().startsWith('/settings/support');
  return <SupportDbProvider store={useSupportStore(isAtRest || isOpen)}>{children}</SupportDbProvider>;
}

const OnceAtRest = () =>
  useIsAtRest() && (
    <Suspense>
      <DataScaleMeter tables={LARGEST_TABLES} />
      <WalletTotalsKeeper />
      <StorageTelemetry />
      <HidePublicServicesResume />
      <WhatsNewLayer />
      {/* An error in here must not block the clinic: the update that fixes it comes this way. */}
      <ErrorBoundary renderFailure={() => null}>
        <UpdatePrompts />
        <UpdateChecks />
      </ErrorBoundary>
    </Suspense>
  );

/** Decides who may enter, opens the user's own data, and renders the frame around every screen of a clinic. */
export function SignedInLayout() {
  const [session, { isFetching }] = useSupabaseSession();
  const isExpired = useValue(sessionExpired$);
  const isLinkPending = useValue(deepLinkAuthPending$);
  const isLeaving = useValue(explicitSignOut$);
  const place = usePlace();

  if (isLeaving) return <SigningOutState />;
  if (isFetching || isLinkPending) return null;
  if (!session) {
    if (mayForgetAccount()) return <ToAccountDeleted />;
    if (isExpired) {
      return (
        <AppTRPCProvider>
          <SessionUnavailableState place={place} />
        </AppTRPCProvider>
      );
    }
    return <ToSignIn href="/auth" place={place} />;
  }
  if (needsMfaVerification(session)) return <ToSignIn href="/auth/sign-in" place={place} />;
  return <Clinic />;
}

/**
 * Redirects to the sign-in. A link's address is remembered for afterwards, but not that of a user who signed out here.
 */
function ToSignIn({ href, place }: { href: Href; place: string }) {
  useEffect(() => {
    if (!authenticatedAppReady$.peek()) rememberPlace(place);
  }, [place]);
  return <Redirect href={href} />;
}

/** For an account that was deleted while the device was off: its data is still here. */
function ToAccountDeleted() {
  useEffect(() => {
    const userId = lastKnownDeletionSchedule$.peek()?.userId;
    if (!userId) return;
    noteSignOut(userId);
    void waitForSignOut();
  }, []);
  return <Redirect href="/account-deleted" />;
}

/** Extends the navigation's dark background behind the device's own bars. */
function Frame({ children }: { children: ReactNode }) {
  const { top, bottom, left, right } = useSafeAreaInsets();
  return (
    <View
      className="flex-1 bg-primary-800 dark:bg-primary-100"
      style={{ paddingTop: top, paddingBottom: bottom, paddingLeft: left, paddingRight: right }}
    >
      <StatusBar barStyle="light-content" />
      {children}
    </View>
  );
}

const OVER_THE_CLINIC = {
  presentation: 'transparentModal',
  animation: 'fade',
  contentStyle: { backgroundColor: 'transparent' },
} as const;

/** A plain function, since the navigator calls it and doesn't render it; `CoveredScreen` may use hooks. */
const coverScreen = ({ children }: { children: ReactNode }) => <CoveredScreen>{children}</CoveredScreen>;

/** What hardly any start shows: none waits for it. */
function RareNotices() {
  const isAtRest = useIsAtRest();
  const isBanned = useIsBanned();
  const isExpired = useValue(sessionExpired$);
  const isRestored = useValue(isServerRestored$);
  return (
    <ErrorBoundary renderFailure={() => null}>
      <Suspense>
        {isAtRest && <AccountDeletionBanner />}
        {isAtRest && <OrgPendingDeletionBanner />}
        {!isBanned && isExpired && <SessionExpiredBanner />}
        {!isBanned && isRestored && <ServerRestoredBanner />}
        {!isBanned && isAtRest && <DeviceFullBanner />}
        {!isBanned && isAtRest && <RefusedChangesBanner />}
        {!isBanned && isAtRest && <InterruptedFilesBanner />}
      </Suspense>
    </ErrorBoundary>
  );
}

function AppShell() {
  const mode = useTabBarMode();
  const isAtRest = useIsAtRest();
  const isSettingsModal = useSettingsAsModal();
  const isBanned = useIsBanned();
  const signOut = useAskAndSignOut({ isOnlyWayOut: true });
  const hasClinic = useNullableOrganization().allOrganizations.length > 0;
  useTellOfLostClinic();
  // A layout effect, so that it runs before the effects of the tab bar, which leads back to the invitation.
  useLayoutEffect(() => settleInviteVisit(hasClinic), [hasClinic]);
  useEffect(() => {
    authenticatedAppReady$.set(true);
    void registerServiceWorker();
  }, []);
  const firstSteps = useFirstSteps(isBanned);
  if (firstSteps) return <Redirect href={firstSteps} />;
  const isBeside = mode.placement === 'side';
  return (
    <View className={isBeside ? 'flex-1 flex-row' : 'flex-1 flex-col-reverse'}>
      {/* This element and that of the notices must stay mounted, whatever is in them: panels make both inert. */}
      <View className={isBeside ? 'z-10 web:inert:z-0' : undefined}>
        <TabBar key={mode.placement} {...mode} />
      </View>
      <View role="main" className="flex-1 bg-background-0">
        <View>
          {isAtRest && !isBanned && (
            <Suspense>
              <InstallAppBanner />
            </Suspense>
          )}
          <TermsOfServiceBanner />
          <SystemAlertsBanner />
          <RareNotices />
        </View>
        <ThemedSuspenseAndErrorBoundary>
          {isBanned ? (
            <BannedState onSignOut={signOut} />
          ) : (
            <Stack
              initialRouteName="index"
              screenLayout={coverScreen}
              screenOptions={{ headerShown: false, animation: 'none' }}
            >
              <Stack.Screen name="settings" options={isSettingsModal ? OVER_THE_CLINIC : undefined} />
            </Stack>
          )}
        </ThemedSuspenseAndErrorBoundary>
      </View>
    </View>
  );
}

const SIGN_IN_AGAIN = gendered(
  'بياناتك محفوظة على هذا الجهاز. سجّل الدخول مجددًا للمتابعة.',
  'بياناتك محفوظة على هذا الجهاز. سجّلي الدخول مجددًا للمتابعة.',
);

function SessionUnavailableState({ place }: { place: string }) {
  const router = useRouter();
  const gender = useReaderGender();
  // Remembered now, not at the press: the user may sign in again in another browser tab.
  useEffect(() => rememberPlace(place), [place]);
  return (
    <ShellBackdrop>
      <NonIdealState
        testID="session-unavailable-state"
        icon={stateIcon(CloudOff)}
        title="انتهت صلاحية الجلسة"
        subtitle={forReader(SIGN_IN_AGAIN, gender)}
        action={{
          label: 'تسجيل الدخول',
          testID: 'session-unavailable-sign-in',
          // Replace, not push: otherwise this clinic would stay mounted beneath the one that opens after the sign-in.
          onPress: () => router.replace('/auth/sign-in'),
        }}
      />
    </ShellBackdrop>
  );
}

import { useValue } from '@legendapp/state/react';
import { Redirect, Stack, useRouter } from 'expo-router';
import CloudOff from 'lucide-react-native/icons/cloud-off';
import { type ReactNode, useEffect } from 'react';
import { SafeAreaView } from 'react-native-safe-area-context';
import { ThemedSuspenseAndErrorBoundary } from '../../components/boundaries/ThemedSuspenseAndErrorBoundary';
import { NonIdealState, stateIcon } from '../../components/NonIdealState';
import { PermissionProviders } from '../../components/permissions/PermissionProviders';
import { registerServiceWorker } from '../../device/serviceWorker';
import { LocaleProviderWithOrgPrefs } from '../../library/locale/LocaleProviderWithOrgPrefs';
import { deepLinkAuthPending$, sessionExpired$ } from '../../library/session/state';
import { useSupabaseSession } from '../../library/session/useSupabaseSession';
import { AppTRPCProvider } from '../../library/signedIn/AppTRPCProvider';
import { InitializedSystemProvider } from '../../library/signedIn/InitializedSystemProvider';
import { authenticatedAppReady$ } from '../../library/startup/authenticatedAppReady';
import { useNullableOrganization } from '../../library/user/organizationContext';
import { UserProviders } from '../../library/user/UserProviders';
import { useHasLoadedOnce } from '../../library/user/useHasLoadedOnce';
import { OpenDatabaseGate } from './OpenDatabaseGate';
import { PrioritySyncGate } from './PrioritySyncGate';
import { RefusedChangesBanner } from './RefusedChangesBanner';
import { TopBar } from './TopBar';

/** Decides who may enter, opens the user's own data and draws the frame around every screen of a clinic. */
export function SignedInLayout() {
  const [session, { isFetching }] = useSupabaseSession();
  const isExpired = useValue(sessionExpired$);
  const isLinkPending = useValue(deepLinkAuthPending$);

  if (isFetching || isLinkPending) return null;
  if (!session) return isExpired ? <SessionUnavailableState /> : <Redirect href="/auth" />;
  return (
    <AppTRPCProvider>
      <SafeAreaView style={{ flex: 1 }}>
        <InitializedSystemProvider>
          <OpenDatabaseGate>
            <PrioritySyncGate>
              <UserProviders>
                <LocaleProviderWithOrgPrefs>
                  <PermissionProviders>
                    <WhenClinicIsKnown>
                      <AppShell />
                    </WhenClinicIsKnown>
                  </PermissionProviders>
                </LocaleProviderWithOrgPrefs>
              </UserProviders>
            </PrioritySyncGate>
          </OpenDatabaseGate>
        </InitializedSystemProvider>
      </SafeAreaView>
    </AppTRPCProvider>
  );
}

/** Screens ask for the clinic as soon as they are drawn, also when one of them is loaded by its address. */
function WhenClinicIsKnown({ children }: { children: ReactNode }) {
  const { isOrganizationsFetching } = useNullableOrganization();
  return useHasLoadedOnce(isOrganizationsFetching) ? children : null;
}

function AppShell() {
  useEffect(() => {
    authenticatedAppReady$.set(true);
    registerServiceWorker();
  }, []);
  return (
    <>
      <TopBar />
      <RefusedChangesBanner />
      <ThemedSuspenseAndErrorBoundary>
        <Stack screenOptions={{ headerShown: false, animation: 'none' }} />
      </ThemedSuspenseAndErrorBoundary>
    </>
  );
}

function SessionUnavailableState() {
  const router = useRouter();
  return (
    <NonIdealState
      testID="session-unavailable-state"
      className="flex-1 px-6"
      icon={stateIcon(CloudOff)}
      title="انتهت صلاحية الجلسة"
      subtitle="بياناتك محفوظة على هذا الجهاز. سجّل الدخول مجددًا للمتابعة."
      action={{
        label: 'تسجيل الدخول',
        testID: 'session-unavailable-sign-in',
        onPress: () => router.push('/auth'),
      }}
    />
  );
}

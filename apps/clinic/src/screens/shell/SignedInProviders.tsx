import { useValue } from '@legendapp/state/react';
import { type ReactNode, Suspense, useDeferredValue, useEffect } from 'react';
import { lazyPart } from '#/components/lazyPart';
import { PermissionProviders } from '#/components/permissions/PermissionProviders';
import { StepUpProvider } from '#/components/permissions/stepUp';
import { useIsAtRest } from '#/components/useIsAtRest';
import { LocaleProviderWithOrgPrefs } from '#/library/locale/LocaleProviderWithOrgPrefs';
import { sessionExpired$ } from '#/library/session/state';
import { requestStepUp } from '#/library/session/stepUp';
import { useSupabaseSession } from '#/library/session/useSupabaseSession';
import { AppTRPCProvider } from '#/library/signedIn/AppTRPCProvider';
import { InitializedSystemProvider } from '#/library/signedIn/InitializedSystemProvider';
import { useSignOutAndPurge } from '#/library/signOut/useSignOutAndPurge';
import { TrackingProvider } from '#/library/tracking/TrackingProvider';
import { mayForgetAccount } from '#/library/user/accountDeletion';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { UserProviders } from '#/library/user/UserProviders';
import { useHasLoadedOnce } from '#/library/user/useHasLoadedOnce';
import { StepUpChallengeModal } from '../auth/stepUp/StepUpChallengeModal';
import { OpenDatabaseGate } from './OpenDatabaseGate';
import { OpeningState } from './OpeningState';
import { PrioritySyncGate } from './PrioritySyncGate';

const IosInstallInstructionsLayer = lazyPart(() => import('./install/IosInstallInstructionsLayer'));

/**
 * What every signed-in screen stands on, within the clinic and outside it: the API, the user's own database with its
 * first rows, who the user is and may do, and how numbers are written. Several may be mounted; the database is one.
 */
export const SignedInProviders = ({ children }: { children: ReactNode }) => (
  <AppTRPCProvider>
    <InitializedSystemProvider fallback={<OpeningState />}>
      <LeaveDeletedAccount />
      <OpenDatabaseGate>
        <PrioritySyncGate>
          <UserProviders>
            <WhenClinicIsKnown>
              <LocaleProviderWithOrgPrefs>
                <PermissionProviders>
                  <TrackingProvider isTopLevel>
                    <StepUpProvider request={requestStepUp}>
                      {children}
                      <StepUpChallengeModal />
                      <InstallInstructions />
                    </StepUpProvider>
                  </TrackingProvider>
                </PermissionProviders>
              </LocaleProviderWithOrgPrefs>
            </WhenClinicIsKnown>
          </UserProviders>
        </PrioritySyncGate>
      </OpenDatabaseGate>
    </InitializedSystemProvider>
  </AppTRPCProvider>
);

const InstallInstructions = () =>
  useIsAtRest() && (
    <Suspense>
      <IosInstallInstructionsLayer />
    </Suspense>
  );

/** Once the account is gone, its data must not stay on the device. */
function LeaveDeletedAccount() {
  const [session] = useSupabaseSession();
  const isExpired = useValue(sessionExpired$);
  const leave = useSignOutAndPurge({ destination: '/account-deleted' });
  const userId = session?.user.id;
  useEffect(() => {
    if (isExpired && userId && mayForgetAccount(userId)) void leave();
  }, [isExpired, userId, leave]);
  return null;
}

/** Screens ask for the clinic as soon as they are drawn, also when one of them is loaded by its address. */
function WhenClinicIsKnown({ children }: { children: ReactNode }) {
  const { isOrganizationsFetching } = useNullableOrganization();
  // Deferred, so that it appears when all its rows are there: React would keep a fallback on screen for at least 300
  // ms.
  return useDeferredValue(useHasLoadedOnce(isOrganizationsFetching)) ? children : <OpeningState />;
}

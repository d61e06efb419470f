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
 * The providers of every signed-in screen, within the clinic and outside of it: the API, the user's own database with
 * its first rows, the user and their rights, and number formats. They may be mounted several times; all share one
 * database.
 */
export const SignedInProviders = ({ children }: { children: ReactNode }) => (
  <AppTRPCProvider>
    <InitializedSystemProvider fallback={<OpeningState />}>
      <LeaveDeletedAccount />
      <OpenDatabaseGate>
        <PrioritySyncGate>
          <UserProviders>
            <WhenClinicIsKnown>
              <LocaleProviderWithOrgPrefs fallback={<OpeningState />}>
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

/** Signs out and wipes the device once the account is deleted. */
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

/** Waits until the clinics are loaded, since every screen needs one as soon as it renders. */
function WhenClinicIsKnown({ children }: { children: ReactNode }) {
  const { isOrganizationsFetching } = useNullableOrganization();
  // Deferred, so that the screen appears once all its rows are read: React would show a Suspense fallback for at least
  // 300 ms.
  return useDeferredValue(useHasLoadedOnce(isOrganizationsFetching)) ? children : <OpeningState />;
}

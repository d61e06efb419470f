import { Redirect, router } from 'expo-router';
import { useEffect, useRef, useState } from 'react';
import { trpc } from '#/library/api/trpc';
import { userMessageOf } from '#/library/explainFailure';
import { createLogger } from '#/library/logging/createLogger';
import { useTracking } from '#/library/tracking/useTracking';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { useHasLoadedOnce } from '#/library/user/useHasLoadedOnce';
import { useNullableUser } from '#/library/user/userContext';
import { type PendingHandoff, pendingHandoffs } from '../setup/pendingHandoffs';
import { setupHref } from '../setup/setupHref';
import { useOnboardingResume } from '../setup/useOnboardingResume';
import type { CreateClinicAnswer, CreateClinicInput } from './clinicInputOf';
import { type InFlight, joinInFlight } from './joinInFlight';
import { OnboardingWizard } from './OnboardingWizard';
import { forgetWizardDraft } from './wizardDraft';

const logger = createLogger('GetStarted');

/**
 * The page on which users without a clinic open or join one, or describe the one that was opened for them. Those who have
 * one are redirected.
 */
export function GetStarted() {
  const { userId, isProfileFetching, onboardingCompleted } = useNullableUser();
  const { allOrganizations, isOrganizationsFetching, refetchOrganizations } = useNullableOrganization();
  const { trackEvent } = useTracking();
  const resume = useOnboardingResume({ isClinicAwaited: true });
  const [isHandingOff, setIsHandingOff] = useState(false);
  const creation: InFlight<CreateClinicAnswer> = useRef(null);

  const pending = userId ? pendingHandoffs.get(userId) : undefined;
  const hasClinics = allOrganizations.length > 0;
  const isLoading = !useHasLoadedOnce(isProfileFetching || isOrganizationsFetching);
  const isLedOn = hasClinics && !isHandingOff;
  const isDone = isLedOn && !isLoading && !pending && !resume.isPending && !resume.target;
  useReportCompletion(isDone && resume.isAnswered && userId !== null);

  // The draft also goes if the server's answer to the clinic's creation was lost, and the clinic arrived by the sync.
  const sketch = resume.target?.sketch;
  useForgetDraft(isDone || (!isHandingOff && resume.target?.path === 'own' && !sketch));

  if (isDone) return <Redirect href="/" />;
  // A large clinic may be on its way to this device: then nobody is asked how to begin a second time.
  if (!isHandingOff && resume.target && !sketch && !(hasClinics && pending)) {
    return <Redirect href={setupHref(resume.target)} />;
  }
  if (isLedOn && pending) {
    const all = allOrganizations.flatMap(({ id }) => id ?? []);
    const organizationIds = pending.organizationIds.length > 0 ? pending.organizationIds : all;
    return <Redirect href={setupHref({ path: pending.path, organizationIds })} />;
  }
  if (hasClinics ? isLedOn && resume.isPending : isLoading) return null;

  /** Stops this page from redirecting when a clinic arrives: from now on, the wizard decides where to go. */
  const expectClinics = (handoff: PendingHandoff) => {
    if (userId) pendingHandoffs.set(userId, handoff);
    setIsHandingOff(true);
  };
  // A failure does no harm: the clinics also arrive by the sync.
  const refreshClinics = () =>
    refetchOrganizations().catch((error) => logger.warn('The clinics could not be read again', error));

  const create = async (clinic: CreateClinicInput): Promise<CreateClinicAnswer> => {
    if (!userId) return { failed: true };
    let organizationId: string;
    try {
      ({ organizationId } = await trpc.organization.create.mutate(clinic as never));
    } catch (error) {
      logger.error('Failed to create organization', error);
      return { failed: true, reason: userMessageOf(error) };
    }
    // The clinic exists now. Nothing below may report a failure, or its owner would open a second one.
    trackEvent('auth:created_organization', { organizationId });
    expectClinics({ path: 'own', organizationIds: [organizationId] });
    await refreshClinics();
    return { organizationId };
  };

  return (
    <OnboardingWizard
      // It may be shown before the server has told of the clinic.
      key={sketch?.name}
      sketch={sketch}
      onCreateOwnClinic={(clinic) => joinInFlight(creation, () => create(clinic))}
      onJoining={() => expectClinics({ path: 'invited', organizationIds: [] })}
      onJoined={(organizationIds) => {
        expectClinics({ path: 'invited', organizationIds });
        return refreshClinics();
      }}
      onHandoff={(handoff) => router.replace(setupHref(handoff))}
      onLeave={onboardingCompleted ? leave : undefined}
    />
  );
}

const leave = () => (router.canGoBack() ? router.back() : router.replace('/'));

/** Tells the server that the first steps are complete, once for each visit. If that fails, the next visit does it. */
const useReportCompletion = (isComplete: boolean) => {
  const isSent = useRef(false);
  useEffect(() => {
    if (!isComplete || isSent.current) return;
    isSent.current = true;
    trpc.account.completeOnboarding.mutate().catch(() => {});
  }, [isComplete]);
};

/** Deletes the wizard's draft once the clinic has its values. */
const useForgetDraft = (isStored: boolean) =>
  useEffect(() => {
    if (isStored) forgetWizardDraft();
  }, [isStored]);

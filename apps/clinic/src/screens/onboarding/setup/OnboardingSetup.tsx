import { useQuery } from '@tanstack/react-query';
import { Redirect, useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { useTRPC } from '#/library/signedIn/useTRPC';
import { useNullableUser } from '#/library/user/userContext';
import { OnboardingWait } from '../shell/OnboardingWait';
import { OnboardingWizard } from '../wizard/OnboardingWizard';
import { OnboardingSetupFlow } from './OnboardingSetupFlow';
import { type OnboardingResume, organizationIdsOf, resumeFrom } from './onboardingResume';

/** The page of "/setup": sets up the clinics that somebody opened or joined. Who has no name yet gives it first. */
export function OnboardingSetup() {
  const params = useLocalSearchParams<{ path?: string; org?: string | string[] }>();
  const { profile } = useNullableUser();
  const hasName = Boolean(profile?.first_name?.trim() && profile.last_name?.trim());
  const [resume, setResume] = useState<OnboardingResume>(() => resumeFrom(params));
  const ids = organizationIdsOf(resume);
  // Decided once: whoever is in the middle of a step must not be led out of it.
  const [next, setNext] = useState<'setup' | 'name' | null>(resume.at === 'invited.ready' && !hasName ? null : 'setup');
  const { data, isFetching, isFetchedAfterMount, isError } = useQuery(
    useTRPC().onboarding.state.queryOptions(undefined, { refetchOnMount: 'always', retry: false }),
  );
  if (next === null && (hasName || (!isFetching && data?.hasSavedName))) setNext('setup');
  else if (next === null && !isFetching) setNext('name');

  if (resume.at === 'start') return <Redirect href="/get-started" />;
  // An old link may name a clinic that the user has left: it would be awaited for ever. Only a fresh answer counts: an
  // earlier one may not know a new clinic.
  const isKnown = isFetchedAfterMount && !isFetching && !isError;
  if (data && isKnown && !data.memberships.some(({ organizationId }) => ids.includes(organizationId)))
    return <Redirect href="/" />;
  if (next === null) return <OnboardingWait message="نُجهّز بيانات العيادة…" />;
  if (next === 'name' && resume.at === 'invited.ready') {
    return (
      <OnboardingWizard
        resume={{ at: 'invited.basics', organizationIds: resume.organizationIds }}
        // Never called: the user has joined their clinics already, and is only asked for their name.
        onCreateOwnClinic={async () => ({ failed: true })}
        onJoined={() => {}}
        onJoining={() => {}}
        onHandoff={({ organizationIds }) => {
          setResume({ at: 'invited.ready', organizationIds });
          setNext('setup');
        }}
      />
    );
  }
  return <OnboardingSetupFlow resume={resume} />;
}

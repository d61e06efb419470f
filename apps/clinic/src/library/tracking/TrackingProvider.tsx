/*
 * Supplies `trackEvent` to the tree below and, at the top level, drives the analytics client.
 * Events go one way: `trackEvent` filters their properties, adds user, clinic and language, and
 * hands them to `queueEvent`, without waiting for the client loaded here. That client comes
 * through the shared `queryClient` once `authenticatedAppReady$` is true, and goes to components
 * that report screens, the person and feature flags. These render nothing and work through
 * effects, so their dependency lists decide when something is reported.
 */
import { useValue } from '@legendapp/state/react';
import { useQuery } from '@tanstack/react-query';
import { useSegments } from 'expo-router';
import { createContext, type ReactNode, useContext, useEffect, useMemo, useRef } from 'react';
import { identity } from '#/device/identity';
import { whenConsentResolved } from '../analytics/consent';
import type { AnalyticsClient } from '../analytics/createAnalyticsClient';
import { getAnalyticsClient } from '../analytics/getAnalyticsClient';
import { env$, timeZone } from '../environment/environment';
import { refreshFeatureFlags } from '../flags/featureFlags';
import { useLocale } from '../locale/LocaleProvider';
import { useSupabaseSession } from '../session/useSupabaseSession';
import { queryClient } from '../signedIn/queryClient';
import { authenticatedAppReady$ } from '../startup/authenticatedAppReady';
import { useNullableOrganization } from '../user/organizationContext';
import { useNullableUser } from '../user/userContext';
import { describePerson } from './describePerson';
import { queueEvent } from './eventQueue';
import { harmlessProperties } from './harmlessProperties';
import { screenNameForSegments } from './screenNameForSegments';
import { type TrackEvent, TrackEventProvider, useTracking } from './useTracking';

const CONSENT_WAIT_MS = 10_000;

/**
 * True beneath a top-level provider, so that a second one further down doesn't report the same
 * screens again.
 */
const IsInsideTopLevel = createContext(false);

type Props = {
  children: ReactNode;
  /** Also tells the analytics client who uses the application, and which screens they open. */
  isTopLevel?: boolean;
};

/** Gives the events of the screens beneath it their user, clinic and language, and sends them on. */
export function TrackingProvider({ children, isTopLevel = false }: Props) {
  const { userId, profileId } = useNullableUser();
  const { organizationId, organizationSimulation } = useNullableOrganization();
  const { locale } = useLocale();
  const isNested = useContext(IsInsideTopLevel);

  // Keeps its identity until one of these values changes; effects that depend on `trackEvent` run
  // again when it does.
  const trackEvent = useMemo<TrackEvent>(() => {
    const about = {
      ...(userId && { userId }),
      ...(profileId && { profileId }),
      ...(organizationId && { organizationId }),
      organizationSimulation,
      locale,
    };
    // `about` comes last, so it wins over a screen's property of the same name. It also bypasses
    // the filter, which would drop `locale`, as that isn't among its words.
    return (name, properties = {}) => queueEvent(name, { ...harmlessProperties(name, properties), ...about });
  }, [userId, profileId, organizationId, organizationSimulation, locale]);

  return (
    <TrackEventProvider value={trackEvent}>
      <AppOpenedTracker />
      {isTopLevel && <ClientDriver reportsScreens={!isNested} />}
      <IsInsideTopLevel.Provider value={isNested || isTopLevel}>{children}</IsInsideTopLevel.Provider>
    </TrackEventProvider>
  );
}

function AppOpenedTracker() {
  const { trackEvent } = useTracking();
  // `trackEvent` changes when the user or clinic arrives, which runs the effect again; the ref
  // keeps that from counting as a second opening.
  const isTracked = useRef(false);
  useEffect(() => {
    if (isTracked.current) return;
    isTracked.current = true;
    // At the very first start it is not known yet whether anything may be tracked.
    void whenConsentResolved(CONSENT_WAIT_MS).then(() => trackEvent('app:opened'));
  }, [trackEvent]);
  return null;
}

/** Reporting must never disturb what is reported on. */
const quietly = (report: () => void) => {
  try {
    report();
  } catch {}
};

/** Loads the analytics client after the first screen, so that it doesn't delay that. */
function ClientDriver({ reportsScreens }: { reportsScreens: boolean }) {
  const isReady = useValue(authenticatedAppReady$);
  // The client is passed in explicitly, so this works whatever query provider is above, and all
  // drivers share one cache entry. It loads without a network too, and never goes stale or gets
  // collected.
  const { data: client } = useQuery(
    {
      queryKey: ['posthog'],
      queryFn: getAnalyticsClient,
      enabled: isReady,
      networkMode: 'always',
      structuralSharing: false,
      staleTime: Number.POSITIVE_INFINITY,
      gcTime: Number.POSITIVE_INFINITY,
    },
    queryClient,
  );
  const { userId } = useNullableUser();
  if (!client) return null;
  return (
    <>
      {reportsScreens && <ScreenReports client={client} />}
      {/* Outside the signed-in area, the user's profile and clinic are unknown. */}
      {userId && <PersonReports client={client} />}
    </>
  );
}

function ScreenReports({ client }: { client: AnalyticsClient }) {
  // The effect depends on the finished string, not on the segments array. Going from one patient
  // to another keeps "/patients/[patientId]", so it isn't reported again.
  const name = screenNameForSegments(useSegments());
  useEffect(() => quietly(() => client.screen(name)), [client, name]);
  return null;
}

function PersonReports({ client }: { client: AnalyticsClient }) {
  const [session] = useSupabaseSession();
  const { profile, profileId } = useNullableUser();
  const { organizationId, organizationSimulation } = useNullableOrganization();
  const { locale } = useLocale();
  const { origin, appBaseUrl } = useValue(env$);
  // Taken apart into single values, so that a new session or profile object with the same content
  // doesn't identify the person again.
  const { id: userId, email, phone } = session?.user ?? {};
  const { first_name, last_name } = profile ?? {};

  useEffect(() => {
    if (!userId) return;
    // `describePerson` is asynchronous, so the cleanup may run before it ends. Without this flag,
    // a user who has just signed out would be identified after the reset.
    let isOver = false;
    const identify = async () => {
      const person = await describePerson({ email, phone }, { first_name, last_name }, { origin, appBaseUrl });
      if (isOver) return;
      const place = { profileId, organizationId, organizationSimulation };
      quietly(() =>
        client.identify(userId, { ...person, ...place, timeZone: timeZone ?? null, platform: identity.platform }),
      );
      if (!organizationId) return;
      quietly(() => client.group('organization', organizationId, { simulation: organizationSimulation, locale }));
    };
    void identify();
    // Runs on every change of a dependency, not only at sign-out: a new locale resets the client
    // and then identifies the same person again. `reset` is called detached from `client`, so it
    // can't rely on `this`.
    return () => {
      isOver = true;
      quietly(client.reset);
    };
  }, [
    client,
    userId,
    email,
    phone,
    first_name,
    last_name,
    profileId,
    organizationId,
    organizationSimulation,
    locale,
    origin,
    appBaseUrl,
  ]);

  // Depends on the client alone, so a changed profile or clinic doesn't subscribe anew. The first
  // call covers flags that were there before the subscription.
  useEffect(() => {
    const refresh = () => refreshFeatureFlags(client);
    refresh();
    return client.onFeatureFlags(refresh);
  }, [client]);
  return null;
}

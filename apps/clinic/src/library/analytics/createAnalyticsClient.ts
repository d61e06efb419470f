import { appState } from '#/device/appState';
import { identity } from '#/device/identity';
import { network } from '#/device/network';
import { sdkVersion } from '#/device/runtime';
import { createId } from '#/utils/createId';
import { knownFlags$ } from '../flags/knownFlags';
import { createEventSender } from './createEventSender';
import { describeException } from './describeException';
import { requestJson } from './requestJson';

type Properties = Readonly<Record<string, unknown>>;
type Settings = { host: string; projectKey: string; isOptedIn: boolean };
type FlagAnswer = { flags: Record<string, { enabled: boolean; variant?: string | null }> };

/** Our own builds in development report nothing. */
const shouldDropDevBundleEvents = () => __DEV__;

const about = {
  platform: identity.platform,
  appVersion: identity.version,
  appBuildNumber: identity.build,
  isDev: __DEV__,
  sdkVersion,
  $geoip_disable: true,
};

/** A small client of the analytics service: it reports what people use, and learns which features are on. */
export const createAnalyticsClient = ({ host, projectKey, ...settings }: Settings) => {
  const sender = createEventSender(host, projectKey);
  let { isOptedIn } = settings;
  let distinctId = createId();
  let groups: Record<string, string> = {};

  const capture = (event: string, properties: Properties = {}, timestamp = new Date().toISOString()) => {
    if (!isOptedIn || shouldDropDevBundleEvents()) return;
    sender.add({
      uuid: createId(),
      event,
      // The event may be older than a sign-out: it belongs to the user who caused it.
      distinct_id: typeof properties.userId === 'string' ? properties.userId : distinctId,
      timestamp,
      properties: { ...about, $groups: groups, ...properties },
    });
  };

  const flagListeners = new Set<() => void>();
  let lastFlagRequest = 0;

  const reloadFeatureFlagsAsync = async () => {
    lastFlagRequest += 1;
    const request = lastFlagRequest;
    // Features must not depend on whether somebody lets their use be measured: without a yes, nobody is named.
    const asker = isOptedIn ? { distinct_id: distinctId, groups } : { distinct_id: 'anonymous' };
    const question = { token: projectKey, geoip_disable: true, ...asker };
    const { flags } = (await requestJson(`${host}/flags/?v=2`, question)) as FlagAnswer;
    // A newer request is under way: the user or the clinic has changed meanwhile.
    if (request !== lastFlagRequest) return;
    knownFlags$.set(
      Object.fromEntries(Object.entries(flags).map(([key, { enabled, variant }]) => [key, variant ?? enabled])),
    );
    for (const listener of [...flagListeners]) listener();
  };

  let areFlagsDue = false;
  /** Debounced: one request for all changes of the same moment. Without a network, the last answers stay valid. */
  const reloadFlagsSoon = () => {
    if (areFlagsDue) return;
    areFlagsDue = true;
    setTimeout(() => {
      areFlagsDue = false;
      reloadFeatureFlagsAsync().catch(() => {});
    });
  };

  appState.subscribe((state) => {
    if (state === 'active') reloadFlagsSoon();
    else void sender.flush();
  });
  network.subscribe(({ isReachable }) => {
    if (!isReachable) return;
    reloadFlagsSoon();
    void sender.flush();
  });
  reloadFlagsSoon();

  return {
    capture,
    flush: sender.flush,
    screen: (name: string) => capture('$screen', { $screen_name: name }),
    captureException: (...report: Parameters<typeof describeException>) =>
      capture('$exception', describeException(...report)),

    identify: (userId: string, person: Properties) => {
      const formerId = distinctId;
      distinctId = userId;
      capture('$identify', { $anon_distinct_id: formerId, $set: person });
      reloadFlagsSoon();
    },
    group: (type: string, key: string, properties: Properties) => {
      groups = { ...groups, [type]: key };
      capture('$groupidentify', { $group_type: type, $group_key: key, $group_set: properties });
      reloadFlagsSoon();
    },
    /** For a sign-out. Unsent `$identify` events go, since names and addresses must not stay on the device. */
    reset: () => {
      distinctId = createId();
      groups = {};
      sender.drop(({ event }) => event === '$identify');
    },

    optIn: () => {
      isOptedIn = true;
      reloadFlagsSoon();
    },
    /** Also drops all events that are still unsent. */
    optOut: () => {
      isOptedIn = false;
      sender.drop(() => true);
    },

    getFeatureFlag: (key: string) => knownFlags$.peek()[key],
    reloadFeatureFlagsAsync,
    /** Calls the listener at every answer of the flag service; returns the remover. */
    onFeatureFlags: (listener: () => void) => {
      flagListeners.add(listener);
      return () => void flagListeners.delete(listener);
    },
  };
};

export type AnalyticsClient = ReturnType<typeof createAnalyticsClient>;

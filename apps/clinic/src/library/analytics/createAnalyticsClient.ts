import { appState } from '../../device/appState';
import { identity } from '../../device/identity';
import { network } from '../../device/network';
import { sdkVersion } from '../../device/runtime';
import { createId } from '../../utils/createId';
import { knownFlags$ } from '../flags/knownFlags';
import { deviceStorage } from '../storage/persisted';
import { describeException } from './describeException';
import { RefusedRequest, requestJson } from './requestJson';

const BATCH_SIZE = 50;
const FLUSH_INTERVAL_MS = 30_000;
const MAX_WAITING_EVENTS = 1000;
const QUEUE_KEY = 'analyticsQueue';

type Properties = Readonly<Record<string, unknown>>;

type WireEvent = {
  uuid: string;
  event: string;
  distinct_id: string;
  timestamp: string;
  properties: Properties;
};

type Settings = { host: string; projectKey: string; isOptedIn: boolean };

/** Our own builds in development report nothing. */
const shouldDropDevBundleEvents = () => __DEV__;

const readQueue = (): WireEvent[] => {
  try {
    return JSON.parse(deviceStorage.getString(QUEUE_KEY) ?? '[]');
  } catch {
    return [];
  }
};

/** What a later try cannot cure. */
const isFinal = (error: unknown) =>
  error instanceof RefusedRequest && error.status < 500 && error.status !== 408 && error.status !== 429;

/**
 * A small client of the analytics service: events wait on the device until they can be sent, and flags are asked
 * for anew whenever the user, the clinic or the network changes.
 */
export const createAnalyticsClient = ({ host, projectKey, isOptedIn: isOptedInAtFirst }: Settings) => {
  let isOptedIn = isOptedInAtFirst;
  let distinctId = createId();
  let groups: Record<string, string> = {};
  let queue = readQueue();
  let isSaving = false;
  let isSending = false;
  let timer: ReturnType<typeof setTimeout> | undefined;

  /** Once for all events of the same moment. */
  const saveSoon = () => {
    if (isSaving) return;
    isSaving = true;
    queueMicrotask(() => {
      isSaving = false;
      if (queue.length > 0) deviceStorage.set(QUEUE_KEY, JSON.stringify(queue));
      else deviceStorage.remove(QUEUE_KEY);
    });
  };

  const keepWaiting = (events: WireEvent[]) => {
    queue = events.slice(-MAX_WAITING_EVENTS);
    saveSoon();
  };

  const flush = async () => {
    clearTimeout(timer);
    timer = undefined;
    if (isSending) return;
    isSending = true;
    while (isOptedIn && queue.length > 0) {
      const batch = queue.slice(0, BATCH_SIZE);
      try {
        await requestJson(`${host}/batch/`, { api_key: projectKey, batch });
      } catch (error) {
        if (!isFinal(error)) break;
      }
      const done = new Set(batch);
      keepWaiting(queue.filter((event) => !done.has(event)));
    }
    isSending = false;
    flushLater();
  };

  const flushLater = () => {
    if (isOptedIn && queue.length > 0) timer ??= setTimeout(flush, FLUSH_INTERVAL_MS);
  };

  const capture = (event: string, properties: Properties = {}, timestamp = new Date().toISOString()) => {
    if (!isOptedIn || shouldDropDevBundleEvents()) return;
    const about = {
      platform: identity.platform,
      appVersion: identity.version,
      appBuildNumber: identity.build,
      isDev: __DEV__,
      sdkVersion,
      $groups: groups,
      $geoip_disable: true,
    };
    const distinct_id = typeof properties.userId === 'string' ? properties.userId : distinctId;
    keepWaiting([
      ...queue,
      { uuid: createId(), event, distinct_id, timestamp, properties: { ...about, ...properties } },
    ]);
    if (queue.length >= BATCH_SIZE) void flush();
    else flushLater();
  };

  const flagListeners = new Set<() => void>();
  let lastFlagRequest = 0;

  const reloadFeatureFlagsAsync = async () => {
    lastFlagRequest += 1;
    const request = lastFlagRequest;
    // Features must not depend on whether somebody lets their use be measured: without a yes, nobody is named.
    const asker = isOptedIn ? { distinct_id: distinctId, groups } : { distinct_id: 'anonymous' };
    const { flags } = (await requestJson(`${host}/flags/?v=2`, {
      token: projectKey,
      geoip_disable: true,
      ...asker,
    })) as {
      flags: Record<string, { enabled: boolean; variant?: string | null }>;
    };
    if (request !== lastFlagRequest) return;
    knownFlags$.set(
      Object.fromEntries(Object.entries(flags).map(([key, { enabled, variant }]) => [key, variant ?? enabled])),
    );
    for (const listener of [...flagListeners]) listener();
  };

  let areFlagsAwaited = false;
  /** Once for all changes of the same moment. Without a network, the last answers hold. */
  const reloadFlagsSoon = () => {
    if (areFlagsAwaited) return;
    areFlagsAwaited = true;
    setTimeout(() => {
      areFlagsAwaited = false;
      reloadFeatureFlagsAsync().catch(() => {});
    });
  };

  appState.subscribe((state) => {
    if (state === 'active') reloadFlagsSoon();
    else void flush();
  });
  network.subscribe(({ isReachable }) => {
    if (!isReachable) return;
    reloadFlagsSoon();
    void flush();
  });
  reloadFlagsSoon();
  flushLater();

  return {
    capture,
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
    /** Who comes next is somebody else. Names and addresses do not wait on the device for a network. */
    reset: () => {
      distinctId = createId();
      groups = {};
      keepWaiting(queue.filter(({ event }) => event !== '$identify'));
    },

    optIn: () => {
      isOptedIn = true;
      reloadFlagsSoon();
      flushLater();
    },
    /** What has not been sent by now never is. */
    optOut: () => {
      isOptedIn = false;
      keepWaiting([]);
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

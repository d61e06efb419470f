/*
 * Renders nothing. Its effect starts the telemetry after a quiet time, once analytics is allowed,
 * the first sync is complete and a user is known. When one of these changes or the component goes
 * away, the cleanup stops what was started, and the wait begins anew if the conditions hold. The
 * time of the last snapshot is in storage, so it outlasts the component.
 */
import { useValue } from '@legendapp/state/react';
import { useEffect } from 'react';
import { identity } from '#/device/identity';
import { probeDeviceStorage } from '#/device/storage';
import { analyticsBlocked$ } from '#/library/analytics/analyticsChoice';
import { getAnalyticsClient } from '#/library/analytics/getAnalyticsClient';
import { useSystem } from '#/library/data/liveQueries';
import { KVStorage } from '#/library/storage/KVStorage';
import { useTracking } from '#/library/tracking/useTracking';
import { useNullableUser } from '#/library/user/userContext';
import { measureStorage } from './measureStorage';
import { startStorageTelemetry } from './startStorageTelemetry';

/** Measuring waits this long, since people who have just opened the application are looking for something. */
const QUIET_AFTER_MS = 30_000;

const LAST_SNAPSHOT = 'lastSnapshotAt';
const store = new KVStorage('storageTelemetry');

const lastSnapshotAt = {
  read: async () => {
    // A missing item becomes NaN and so null. Number(null) would be 0, which passes for a time.
    const time = Number((await store.getItem(LAST_SNAPSHOT)) ?? Number.NaN);
    return Number.isFinite(time) ? time : null;
  },
  write: (time: number) => store.setItem(LAST_SNAPSHOT, String(time)),
};

/** Reports to analytics how full this device is, while it is mounted and if the user allows that. */
export default function StorageTelemetry() {
  const { trackEvent } = useTracking();
  const { userId } = useNullableUser();
  const system = useSystem();
  const isBlocked = useValue(analyticsBlocked$);
  // While there is no observable yet, the first sync counts as incomplete.
  const isClinicHere = useValue(() => system.getIsFirstSyncCompleted$()?.get() ?? false);

  useEffect(() => {
    if (isBlocked || !isClinicHere || !userId) return;
    // Clearing the timer can't stop a start that is already awaiting, so the cleanup leaves this
    // sign for it.
    let isOver = false;
    // Does nothing until the telemetry runs, so the cleanup can call it at whatever point it
    // comes.
    let stop = () => {};
    const begin = async () => {
      const [engine, client] = await Promise.all([system.ensureDocuments(), getAnalyticsClient()]);
      // Nothing is awaited from here until `stop` is assigned, so a cleanup can't fall between the
      // two.
      if (isOver) return;
      stop = startStorageTelemetry({
        engine,
        track: (event, { $set, ...properties }) => {
          trackEvent(event, properties);
          if ($set) client.identify(userId, $set);
        },
        measure: async () => {
          const { getDatabaseUsage, ensureDocuments, files } = system;
          // The empty map means that no types are looked up for the report.
          const lookupMimeTypes = async () => new Map();
          return (await measureStorage({ getDatabaseUsage, ensureDocuments, files, lookupMimeTypes })).report;
        },
        probeDevice: probeDeviceStorage,
        platform: identity.platform,
        lastSnapshotAt,
      });
    };
    // A start that rejects is ignored, and tried again only when the effect next runs.
    const timer = setTimeout(() => begin().catch(() => {}), QUIET_AFTER_MS);
    return () => {
      isOver = true;
      clearTimeout(timer);
      stop();
    };
  }, [isBlocked, isClinicHere, userId, system, trackEvent]);
  return null;
}

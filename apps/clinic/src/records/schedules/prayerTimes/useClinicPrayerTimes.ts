/*
 * Gives components the prayers of the selected clinic and sees to it that a published timetable is
 * on the device. The place decides which timetable is wanted, a live query reads its days, and if
 * they make no complete timetable, an effect downloads it; the stored rows then come back through
 * the same query. The last failure steers that effect: none means download now, a temporary one
 * means wait, a permanent one means stop. Clearing it is therefore how a new attempt is requested.
 */
import { onlineManager } from '@tanstack/react-query';
import { useEffect, useMemo, useState } from 'react';
import { lazyFunctions } from '#/components/lazyPart';
import { skipToken, useLiveQuery, useSystem } from '#/library/data/liveQueries';
import { createLogger } from '#/library/logging/createLogger';
import type { PrayerBlock } from './prayerBlock';
import type { PrayerLocation } from './prayerLocation';
import { useClinicPrayerLocation } from './useClinicPrayerLocation';

const logger = createLogger('PrayerTimes');

export type ClinicPrayerTimesStatus = 'loading' | 'ready' | 'not_downloaded' | 'unknown_location' | 'downloading';

export type ClinicPrayerTimes = {
  status: ClinicPrayerTimesStatus;
  /** The failure of the last download, until one succeeds. */
  failure: { offline: boolean; retry: () => void } | null;
  /** Null unless the status is "ready". */
  location: PrayerLocation | null;
  /** The prayers that overlap a span of time, in epoch milliseconds. */
  prayerBlocks?: (start: number, end: number) => readonly PrayerBlock[];
};

export type TimetableDownloadFailure = {
  /** The timetable's id. */
  id: string;
  /**
   * 0 after the first failure, and the exponent of the next pause.
   */
  attempt: number;
  offline: boolean;
  permanent: boolean;
};

const FIRST_PAUSE_MS = 10_000;
const LONGEST_PAUSE_MS = 600_000;

const useCalculation = lazyFunctions(() => import('./calculation'));

/**
 * `isUnknown` stays false while the place is still being read, so that loading and unknown can be
 * told apart.
 */
const usePlace = (enabled: boolean) => {
  const outcome = useClinicPrayerLocation(enabled);
  const place = useMemo((): PrayerLocation | undefined => {
    if (!outcome?.known) return undefined;
    const { country, timeZone, latitude, longitude } = outcome;
    return { country, timeZone, latitude, longitude };
  }, [outcome]);
  return { place, isUnknown: outcome?.known === false };
};

/**
 * The prayer times of the selected clinic. The device calculates them as the country's authority does (`methods.ts`),
 * unless the country publishes a timetable: that is downloaded first.
 */
export const useClinicPrayerTimes = (enabled = true): ClinicPrayerTimes => {
  const { db } = useSystem();
  const { place, isUnknown } = usePlace(enabled);
  const calculation = useCalculation(enabled);
  // Undefined while something is loading, but also where times are calculated; the status below
  // checks `place` and `calculation` first to tell these apart.
  const wanted = useMemo(() => place && calculation?.timetableLocationOf(place), [place, calculation]);
  const buildDays = useMemo(
    () => (wanted && calculation ? calculation.createBuildTimetableDaysQuery(wanted.id) : skipToken),
    [wanted, calculation],
  );
  const { data: days } = useLiveQuery(buildDays, 'prayer-times:timetable');
  const timetable = useMemo(
    () => (wanted && days ? calculation?.loadTimetable(wanted, days) : undefined),
    [wanted, days, calculation],
  );
  // False until the days have been read, so no download starts before the device has been
  // searched. An empty result does count as missing.
  const isMissing = Boolean(days) && !timetable;
  const [lastFailure, setLastFailure] = useState<TimetableDownloadFailure | null>(null);
  const failure = isMissing && lastFailure?.id === wanted?.id ? lastFailure : null;

  useEffect(() => {
    if (!calculation || !wanted || !isMissing || failure?.permanent) return;
    // Set by the cleanup, so that an outcome arriving after a change of clinic or an unmount
    // leaves the state alone. The download itself continues and stores its rows.
    let isOver = false;
    const download = () =>
      calculation.obtainTimetable(db, wanted).then(
        () => !isOver && setLastFailure(null),
        (error) => {
          if (isOver) return;
          logger.warn(`prayer timetable download failed (${wanted.id})`, error);
          // A new object each time, which runs the effect again and so plans the next attempt.
          setLastFailure({
            id: wanted.id,
            attempt: failure ? failure.attempt + 1 : 0,
            offline: !onlineManager.isOnline(),
            permanent: calculation.isPermanentDownloadError(error),
          });
        },
      );
    if (!failure) {
      void download();
      return () => {
        isOver = true;
      };
    }
    // Pauses of 10, 20, 40 seconds and so on; attempt 6 would give 640 and is cut to 600.
    const timer = setTimeout(download, Math.min(FIRST_PAUSE_MS * 2 ** failure.attempt, LONGEST_PAUSE_MS));
    const stopListening = onlineManager.subscribe((isOnline) => isOnline && setLastFailure(null));
    return () => {
      isOver = true;
      clearTimeout(timer);
      stopListening();
    };
  }, [db, calculation, wanted, isMissing, failure]);

  return useMemo(() => {
    const none = { failure: null, location: null };
    // Tested first, since `place` is undefined here too and the next line would report "loading"
    // for ever.
    if (isUnknown) return { ...none, status: 'unknown_location' };
    if (!place || !calculation || (wanted && !days)) return { ...none, status: 'loading' };
    if (isMissing && !failure) return { ...none, status: 'downloading' };
    if (failure) {
      const retry = () => setLastFailure(null);
      return { ...none, status: 'not_downloaded', failure: { offline: failure.offline, retry } };
    }
    const location = { ...place, timetable };
    const prayerBlocks = (start: number, end: number) => calculation.prayerBlocksInRange(location, start, end);
    return { status: 'ready', failure: null, location, prayerBlocks };
  }, [isUnknown, place, calculation, wanted, days, isMissing, failure, timetable]);
};

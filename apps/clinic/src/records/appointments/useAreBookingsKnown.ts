import { useSystemStatus } from '#/library/data/liveQueries';

/**
 * Whether the device has all appointments from a day on (by default today). Until then, a time that seems free may be
 * taken. The first download brings this year and later before the past; that of a clinic that was joined later counts
 * only once it is complete.
 */
export const useAreBookingsKnown = (from?: Date): boolean => {
  const { isFirstSyncCompleted, isInitialSyncInProgress, prioritySyncCompletion } = useSystemStatus();
  if (isFirstSyncCompleted) return true;
  const isPast = from !== undefined && from.getUTCFullYear() < new Date().getUTCFullYear();
  return isInitialSyncInProgress && prioritySyncCompletion[2] && !isPast;
};

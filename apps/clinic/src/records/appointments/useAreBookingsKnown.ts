import { useSystemStatus } from '#/library/data/liveQueries';

/**
 * Whether the device has what is booked from a day on: today, unless another is named. Until then a free time may be
 * taken. The first download brings this year and what follows before the past; a clinic that was joined later is there
 * once it is complete.
 */
export const useAreBookingsKnown = (from?: Date): boolean => {
  const { isFirstSyncCompleted, isInitialSyncInProgress, prioritySyncCompletion } = useSystemStatus();
  if (isFirstSyncCompleted) return true;
  const isPast = from !== undefined && from.getUTCFullYear() < new Date().getUTCFullYear();
  return isInitialSyncInProgress && prioritySyncCompletion[2] && !isPast;
};

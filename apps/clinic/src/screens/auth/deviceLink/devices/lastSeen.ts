import { MINUTE_MS } from '@quorvelane/domain/durations';
import { toPlainDate } from '#/utils/plainDates';
import { timeUntil } from '#/utils/timeUntil';

/** A device in use may seem idle for a while: the server records its activity once a minute at most. */
const STILL_THERE_MS = 180_000;

/** How long ago a device was last heard of, in the largest unit; null while it is in use. */
export const lastSeen = (seenAt: Date, now: Date): { value: number; unit: Intl.RelativeTimeFormatUnit } | null => {
  const elapsed = now.getTime() - seenAt.getTime();
  if (elapsed < STILL_THERE_MS) return null;
  const minutes = Math.floor(elapsed / MINUTE_MS);
  if (minutes < 60) return { value: -minutes, unit: 'minute' };
  if (minutes < 24 * 60) return { value: -Math.floor(minutes / 60), unit: 'hour' };
  return timeUntil(toPlainDate(seenAt), toPlainDate(now));
};

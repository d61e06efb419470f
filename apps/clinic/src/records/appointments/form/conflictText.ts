/*
 * Turns a scheduling conflict into the text shown for it, adding the times of the appointments
 * concerned, each distinct range once, before the final full stop.
 */
import type { LocaleFormatters } from '#/library/locale/createLocaleFormatters';
import type { SchedulingConflict } from '../scheduling/schedulingContext';

/** "الطبيب لديه موعد آخر في هذا الوقت (٩:٠٠ – ١٠:٠٠ ص)." */
export const conflictText = ({ message, meta }: SchedulingConflict, { formatTimeRange }: LocaleFormatters) => {
  // Empty without appointment times; the message then stays as it is.
  const times = meta?.appointmentTimes?.map(({ start, end }) => formatTimeRange(new Date(start), new Date(end))) ?? [];
  return times.length > 0 ? `${message.replace(/\.$/, '')} (${[...new Set(times)].join('، ')}).` : message;
};

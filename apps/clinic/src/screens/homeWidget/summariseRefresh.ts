/*
 * Turns the refresh marker into one Arabic line for display: origin, trigger time, query outcome
 * and drawing outcome, joined by dots.
 */
import { isolate } from '@quorvelane/domain/arabic';
import type { WidgetRefreshMarker } from './refreshMarker';

const outcomeOf = ({ count, ok, error }: WidgetRefreshMarker) => {
  // Tests for undefined, since a count of 0 is a query that succeeded and found nothing.
  if (count === undefined) return [error ? `فشل الاستعلام: ${error}` : 'لم يكتمل الاستعلام'];
  return [`${count} موعد`, ok ? 'تم رسم الودجة' : error ? `فشل الرسم: ${error}` : 'لم يُستدعَ الرسم'];
};

/** The progress of the last refresh in one line. */
export const summariseRefresh = (marker: WidgetRefreshMarker | null) =>
  marker
    ? [marker.origin === 'background' ? 'خلفية' : 'يدوي', isolate(marker.triggeredAt), ...outcomeOf(marker)].join(' · ')
    : 'لم يُشغَّل بعد';

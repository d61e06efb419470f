/*
 * Tries userActivity around its limits, with ages in milliseconds counted back from a fixed time.
 */
import { DAY_MS } from '@quorvelane/domain/durations';
import { expect, it } from 'vitest';
import { userActivity } from './userActivity';

const now = new Date('2026-10-08T09:00:00Z');

// A negative age lies after now and still reads as today. One millisecond past seven days is
// inactive, though the text still says seven.
it.each([
  [null, true, 'لا نشاط مسجّل'],
  [-DAY_MS, false, 'آخر نشاط اليوم'],
  [DAY_MS - 1, false, 'آخر نشاط اليوم'],
  [2 * DAY_MS, false, 'آخر نشاط منذ يومين'],
  [7 * DAY_MS, false, 'آخر نشاط منذ ٧ أيام'],
  [7 * DAY_MS + 1, true, 'آخر نشاط منذ ٧ أيام'],
  [11 * DAY_MS, true, 'آخر نشاط منذ ١١ يومًا'],
])('says when an account was last active, and whether that is too long ago: %s ms', (agoMs, inactive, text) => {
  const lastActivity = agoMs === null ? null : new Date(now.getTime() - agoMs);
  expect(userActivity(lastActivity, now, 'ar-SY')).toEqual({ inactive, text });
});

/*
 * Checks the wording of a moment as seen from another: relative on the same day, then yesterday,
 * then a date. Expected texts are in Arabic with Arabic digits, which LOCALE selects. The moments
 * of the table carry no zone and are read as local time, so it holds wherever the tests run.
 */
import { expect, it, vi } from 'vitest';
import { timeZone$ } from './deviceLocale';
import { formatHumanTime } from './formatHumanTime';

const LOCALE = 'ar-SY-u-nu-arab';
const clock = new Intl.DateTimeFormat(LOCALE, { hour: 'numeric', minute: 'numeric', hour12: true });

// Seen from 12:01. A moment four minutes ahead still reads as now, and 11 hours 56 minutes are cut
// down to 11 hours. The year appears when it is another one.
it.each([
  ['2026-12-27T12:00:30', 'الآن'],
  ['2026-12-27T12:05:00', 'الآن'],
  ['2026-12-27T11:41:00', 'قبل ٢٠ دقيقة'],
  ['2026-12-27T10:00:00', 'قبل ساعتين'],
  ['2026-12-27T00:05:00', 'قبل ١١ ساعة'],
  ['2026-12-26T23:30:00', 'أمس، ١١:٣٠ م'],
  ['2026-12-25T16:05:00', '٢٥ كانون الأول، ٤:٠٥ م'],
  ['2025-12-27T09:00:00', '٢٧ كانون الأول ٢٠٢٥، ٩:٠٠ ص'],
])('says of %s at noon: %s', (instant, text) =>
  expect(formatHumanTime(new Date(instant), new Date('2026-12-27T12:01:00'), clock, LOCALE)).toBe(text),
);

it('names the day by the time zone to which the device has travelled', () => {
  const home = timeZone$.peek();
  // 22:30 UTC on the 20th is already 01:30 on the 21st in Damascus, but still the 20th in London.
  // A week lies between the two moments, so a date is written.
  const [instant, now] = [new Date('2026-12-20T22:30:00Z'), new Date('2026-12-27T12:00:00Z')];
  const dayIn = (zone: string) => {
    vi.stubEnv('TZ', zone);
    timeZone$.set(zone);
    // Only the day before the Arabic comma is compared; the clock was made before the zone
    // changed.
    return formatHumanTime(instant, now, clock, LOCALE).split('،')[0];
  };
  expect([dayIn('Asia/Damascus'), dayIn('Europe/London')]).toEqual(['٢١ كانون الأول', '٢٠ كانون الأول']);
  vi.unstubAllEnvs();
  timeZone$.set(home);
});

// Twenty minutes apart but on two days: the short distance wins over "yesterday".
it('counts minutes over midnight', () =>
  expect(formatHumanTime(new Date('2026-12-26T23:50:00'), new Date('2026-12-27T00:10:00'), clock, LOCALE)).toBe(
    'قبل ٢٠ دقيقة',
  ));

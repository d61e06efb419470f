/*
 * Tests how the result of a widget refresh is put into words, and how the section behaves around a
 * refresh. The refresh itself is replaced by a mock. Its results are written straight into the
 * device's storage, from which the section reads them.
 */
import { fireEvent, render, screen, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { deviceStorage } from '#/library/storage/persisted';
import { runWidgetRefreshNow } from './refreshWidget';
import { summariseRefresh } from './summariseRefresh';
import { WidgetSpikeSection } from './WidgetSpikeSection';

// Vitest moves this above the imports, so the section gets the mock too.
vi.mock('./refreshWidget', () => ({ runWidgetRefreshNow: vi.fn() }));

const triggeredAt = '2027-03-08T10:40:00.000Z';
const store = (marker: string) => deviceStorage.set('widget:lastRefresh', marker);

// A count means that the query finished, even if it is 0; without one, the text tells of a query
// that failed or didn't complete. The field `ok` then tells how the drawing went, and is missing
// if it was not called.
it.each([
  [null, 'لم يُشغَّل بعد'],
  [{ origin: 'background', count: 3, ok: true }, `خلفية · \u2068${triggeredAt}\u2069 · 3 موعد · تم رسم الودجة`],
  [{ origin: 'manual', error: 'not-synced' }, `يدوي · \u2068${triggeredAt}\u2069 · فشل الاستعلام: not-synced`],
  [{ origin: 'manual' }, `يدوي · \u2068${triggeredAt}\u2069 · لم يكتمل الاستعلام`],
  [
    { origin: 'manual', count: 0, ok: false, error: 'no room' },
    `يدوي · \u2068${triggeredAt}\u2069 · 0 موعد · فشل الرسم: no room`,
  ],
  [{ origin: 'manual', count: 0 }, `يدوي · \u2068${triggeredAt}\u2069 · 0 موعد · لم يُستدعَ الرسم`],
] as const)('summarises the refresh %o', (marker, summary) => {
  // Null stays null here, while every other marker gets the common time.
  expect(summariseRefresh(marker && { triggeredAt, ...marker })).toBe(summary);
});

it('runs one refresh at a time, and shows the result afterwards', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  // A marker that can't be parsed must read like none at all.
  store('{ damaged');
  render(<WidgetSpikeSection />);
  expect(screen.getByText('لم يُشغَّل بعد')).toBeTruthy();

  // A promise runs its executor at once, so this is the real reject before the button is clicked.
  let fail = (_: Error) => {};
  vi.mocked(runWidgetRefreshNow).mockReturnValue(
    new Promise((_, reject) => {
      fail = reject;
    }),
  );
  const button = screen.getByTestId('refresh-home-widget');
  fireEvent.click(button);
  // Comes while the first refresh is still pending, and must not start another.
  fireEvent.click(button);
  store(JSON.stringify({ triggeredAt, origin: 'manual' }));
  // The stored marker has changed, but the section doesn't look at it before the refresh ends.
  expect(screen.getByText('لم يُشغَّل بعد')).toBeTruthy();
  fail(new Error('database is locked'));
  await waitFor(() => expect(screen.getByText(/لم يكتمل الاستعلام/)).toBeTruthy());
  expect(runWidgetRefreshNow).toHaveBeenCalledOnce();

  // Stored without a refresh from the section, so it appears only after the button for reading it
  // is pressed.
  store(JSON.stringify({ triggeredAt, origin: 'background', count: 3, ok: true }));
  fireEvent.click(screen.getByTestId('read-widget-marker'));
  expect(screen.getByText(/تم رسم الودجة/)).toBeTruthy();
});

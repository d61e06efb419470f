/*
 * Checks which events the two tracking hooks send, and which fields a change of filters names. The
 * hooks are rendered beneath a provider whose trackEvent is a mock, so the recorded calls are what
 * the tests compare. Time is faked, because a search is reported only after its text has rested
 * for a while.
 */
import { renderHook } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { TrackEventProvider } from '#/library/tracking/useTracking';
import { changedFilterFields, DATE_RANGE_FILTERS, prefixedTabFieldOf } from './filterFields';
import { useListFilterTracking } from './useListFilterTracking';
import { useListSearchTracking } from './useListSearchTracking';

const trackEvent = vi.fn();
const wrapper = ({ children }: { children: ReactNode }) => (
  <TrackEventProvider value={trackEvent}>{children}</TrackEventProvider>
);
beforeEach(() => {
  // Fake timers must be in place before a hook renders, or its timeout would run on the real
  // clock. The mock is shared by the tests and therefore emptied here.
  vi.useFakeTimers();
  trackEvent.mockClear();
});
afterEach(() => vi.useRealTimers());

describe('a search', () => {
  // Types like a user: it starts with an empty text, which reports nothing, and leaves 300 ms
  // after each text. That is less than the 800 ms of SEARCH_SETTLE_MS, so each new text cancels
  // the timer of the one before.
  const type = (...texts: string[]) => {
    const hook = renderHook(({ text }) => useListSearchTracking('labs', text), {
      wrapper,
      initialProps: { text: '' },
    });
    for (const text of texts) {
      hook.rerender({ text });
      vi.advanceTimersByTime(300);
    }
    return hook;
  };

  it.each([
    [['س', 'سا', 'سار', 'سارة '], { queryLength: 4, hasDigits: false }],
    [[' 1234 '], { queryLength: 4, hasDigits: true }],
    // Only Latin digits count.
    [['١٢٣'], { queryLength: 3, hasDigits: false }],
  ])('is told once it has settled, without its text', (texts, shape) => {
    type(...texts);
    // With the 300 ms that type has let pass, the last text has now rested for 1300 ms.
    vi.advanceTimersByTime(1000);
    expect(trackEvent.mock.calls).toEqual([['list:searched', { list: 'labs', ...shape }]]);
  });

  it('is told before the result that was opened, and not again', () => {
    const { result } = type('سارة');
    // Only 300 ms have passed, so the search is still pending: opening a result reports it first
    // and clears its timer. The 1000 ms that follow would otherwise bring a second report.
    result.current.trackResultOpened(2);
    vi.advanceTimersByTime(1000);
    expect(trackEvent.mock.calls.map(([name]) => name)).toEqual(['list:searched', 'list:search_result_opened']);
  });

  it('is not told when it holds nothing, or when its screen is left', () => {
    // Blanks are trimmed to an empty text, for which no timer starts; in the second case
    // unmounting clears the timer.
    type('   ').unmount();
    type('سارة').unmount();
    vi.advanceTimersByTime(1000);
    expect(trackEvent).not.toHaveBeenCalled();
  });
});

describe('a change of filters', () => {
  it('is told with the fields that remain active', () => {
    const { result } = renderHook(() => useListFilterTracking('tasks', DATE_RANGE_FILTERS), { wrapper });
    // Two keys change but both belong to 'dates', hence one event; doctors and dates are active,
    // hence the count of 2.
    result.current({ doctors: ['a'] }, { doctors: ['a'], startDate: '2026-01-01', endDate: '2026-01-31' });
    // The calls are independent: the hook keeps no filters between them, so this one starts
    // without dates.
    result.current({ doctors: ['a'] }, { doctors: [] });
    expect(trackEvent.mock.calls).toEqual([
      ['list:filtered', { list: 'tasks', filter: 'dates', activeCount: 2 }],
      ['list:filtered', { list: 'tasks', filter: 'doctors', activeCount: 0 }],
    ]);
  });

  // The second row reaches the default from a missing value: the old state counts as on, since it
  // differs from the default. In the last row xTypes is missing from the keys of the tab and is
  // left out.
  it.each([
    [{ a: 1 }, { a: 1 }, {}, []],
    [{}, { a: 'x' }, { defaults: { a: 'x' } }, ['a']],
    [{ a: ['x'] }, { a: [] }, { defaults: { a: ['x'] } }, ['a']],
    [
      {},
      { wPatients: ['p'], xTypes: ['t'], wCur: 'USD' },
      { fieldOf: prefixedTabFieldOf(['wPatients', 'wCur']) },
      ['patients', 'currency'],
    ],
  ])('finds the fields in which %o and %o differ', (previous, next, options, fields) =>
    expect(changedFilterFields(previous, next, options)).toEqual(fields),
  );
});

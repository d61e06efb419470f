/*
 * Runs `useRestoreUrlStateOnFocus` and `useUrlState` together against a router made of two
 * observables, the address and the focus. A change goes from `setFilters` through `setParams` into
 * `address$`, whose new value renders the hook again. The address, the remembered filters and
 * `seen` are reset before each test, but the focus is not, so a test that takes it away must give
 * it back.
 */
import { observable } from '@legendapp/state';
import { useValue } from '@legendapp/state/react';
import { act, renderHook } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { clearRememberedUrlState } from './createRestoreController';
import { createListParser, parseAsBoolean, parseAsString } from './parsers';
import { useRestoreUrlStateOnFocus } from './useRestoreUrlStateOnFocus';
import { useUrlState } from './useUrlState';

type Params = Record<string, string | undefined>;
const address$ = observable<{ params: Params }>({ params: {} });
const isFocused$ = observable(true);
const setParams = (changed: Params) => {
  // The router gives parameters only to the screen in front.
  if (!isFocused$.peek()) return;
  // As the router does: what was taken out of the address stays among the parameters, without a value.
  address$.set({ params: { ...address$.peek().params, ...changed } });
};

// Vitest lifts this call above the imports, so the factory may touch `address$` and `setParams`
// only inside functions that run later, while the hook renders.
vi.mock('expo-router', () => ({
  useLocalSearchParams: () => useValue(address$).params,
  useRouter: () => ({ setParams }),
  useIsFocused: () => useValue(isFocused$),
}));

const parsers = { doctors: createListParser(parseAsString), mine: parseAsBoolean };
const seen: unknown[] = [];

const open = (clinicId: string) =>
  renderHook(
    ({ clinicId }) => {
      useRestoreUrlStateOnFocus({ storageKey: `tasks:${clinicId}`, parsers, clinicId });
      const [filters, setFilters] = useUrlState(parsers, clinicId);
      // Noted during the render, so that filters handed out for a single render, before an effect
      // has cleaned the address, are caught too.
      seen.push([clinicId, filters.doctors]);
      return { filters, setFilters };
    },
    { initialProps: { clinicId } },
  );

beforeEach(() => {
  clearRememberedUrlState();
  address$.set({ params: { date: '2026-12-22' } });
  seen.length = 0;
});

it('never shows one clinic through the filters of another, and gives each its own back', () => {
  const { result, rerender } = open('a');
  act(() => result.current.setFilters({ doctors: ['doctor of a'] }));
  rerender({ clinicId: 'b' });
  // Nothing is remembered for b yet, so nothing is restored; `toEqual` ignores a `doctors` that is
  // left there as undefined.
  expect(address$.peek().params).toEqual({ date: '2026-12-22' });
  act(() => result.current.setFilters({ doctors: ['doctor of b'] }));
  rerender({ clinicId: 'a' });
  expect(result.current.filters.doctors).toEqual(['doctor of a']);
  rerender({ clinicId: 'b' });
  expect(result.current.filters.doctors).toEqual(['doctor of b']);
  expect(seen).not.toContainEqual(['b', ['doctor of a']]);
  expect(seen).not.toContainEqual(['a', ['doctor of b']]);
});

it('forgets a clinic’s filters also when the clinic changes behind another screen', () => {
  const { result, rerender } = open('a');
  act(() => result.current.setFilters({ doctors: ['doctor of a'] }));
  // From here `setParams` does nothing, so the doctor of a stays in the address until the focus
  // returns.
  act(() => isFocused$.set(false));
  rerender({ clinicId: 'b' });
  act(() => isFocused$.set(true));
  act(() => result.current.setFilters({ mine: true }));
  expect(result.current.filters).toEqual({ doctors: null, mine: true });
});

it('starts each change from the one before, and keeps default values out of the address', () => {
  const { result } = open('a');
  const add = (name: string) =>
    result.current.setFilters(({ doctors }) => ({ doctors: [...(doctors ?? []), name], mine: true }));
  act(() => {
    add('x');
    // No render lies between the two calls: y joins x because `setValues` has already put ['x']
    // into its `latest` ref.
    add('y');
  });
  expect(address$.peek().params).toEqual({ date: '2026-12-22', doctors: 'x,y', mine: 'true' });
  act(() => result.current.setFilters({ doctors: null, mine: false }));
  expect(address$.peek().params).toEqual({ date: '2026-12-22' });
});

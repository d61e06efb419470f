/*
 * Follows one mounted useScrollRequest through a series of days and requests. The steps build on
 * each other, since the hook keeps its last request until a newer one replaces it.
 */
import { renderHook } from '@testing-library/react';
import { expect, it } from 'vitest';
import { useScrollRequest } from './useScrollRequest';

const NINE = [9, 0] as const;
const AT_NINE = { hours: 9, minutes: 0, isBeginning: true };
const hit = { hours: 15, minutes: 30 };

it('scrolls to the beginning of an open day after a closed one, unless another time was requested', () => {
  const closed = { asked: null, isOpen: false, firstTime: [7, 30] as const };
  const { result, rerender } = renderHook(useScrollRequest, {
    initialProps: closed as Parameters<typeof useScrollRequest>[0],
  });
  expect(result.current).toBeNull();
  rerender({ asked: null, isOpen: true, firstTime: null });
  expect(result.current).toBeNull();
  // While firstTime was null the hook recorded nothing, so the change from closed to open is still
  // pending here and now yields 9:00.
  rerender({ asked: null, isOpen: true, firstTime: NINE });
  const first = result.current;
  expect(first).toEqual(AT_NINE);
  // From one open day to the next the hours stay.
  rerender({ asked: null, isOpen: true, firstTime: [8, 0] });
  expect(result.current).toBe(first);
  rerender(closed);
  expect(result.current).toBe(first);
  rerender({ asked: hit, isOpen: true, firstTime: NINE });
  expect(result.current).toBe(hit);
  // The closed day is recorded but keeps the old request. As hit is still the same object, it
  // doesn't count as asked anew, and the next opening wins with 9:00.
  rerender({ ...closed, asked: hit });
  rerender({ asked: hit, isOpen: true, firstTime: NINE });
  expect(result.current).toEqual(AT_NINE);
});

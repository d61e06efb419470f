/*
 * Sends touches to a rendered control and reads from the result of `fireEvent` whether the release
 * was cancelled: false means that a handler called `preventDefault`.
 */
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { View } from 'react-native';
import { afterEach, expect, it } from 'vitest';
import { useDrag } from './useDrag';

afterEach(cleanup);

function Control() {
  const { ref, area } = useDrag({ onFollow: () => {} });
  return <View ref={ref} testID="control" {...area} />;
}

it('cancels the click that follows a tap, and nothing after a drag, where browsers would log a warning', () => {
  render(<Control />);
  const target = screen.getByTestId('control');
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', pageX: number) => {
    const point = { identifier: 0, target, pageX, pageY: 10 };
    // A lifted finger is missing from `touches` but still listed in `changedTouches`.
    return fireEvent[type](target, { changedTouches: [point], touches: type === 'touchEnd' ? [] : [point] });
  };
  touch('touchStart', 10);
  expect(touch('touchEnd', 10)).toBe(false);

  touch('touchStart', 10);
  // Moving 40 pixels sideways exceeds the threshold of 4, so this is no longer a tap.
  touch('touchMove', 50);
  expect(touch('touchEnd', 50)).toBe(true);
});

/*
 * Drives the calculator by clicks and by keyboard, and checks the text that it hands to onChange.
 * Every test starts from the amount 1200.
 */
import { cleanup, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, expect, it, vi } from 'vitest';
import { windowMetrics } from '#test/windowMetrics';
import { CalculatorLayer } from './CalculatorLayer';

afterEach(cleanup);

const open = () => {
  const onChange = vi.fn();
  const onClose = vi.fn();
  render(
    <SafeAreaProvider initialMetrics={windowMetrics}>
      <CalculatorLayer value="1200" onChange={onChange} isOpen onClose={onClose} />
    </SafeAreaProvider>,
  );
  return { user: userEvent.setup(), onChange, onClose };
};

it('passes its result on also when it is closed by the close button', async () => {
  const { user, onChange } = open();
  // The keys add to the amount already there: 1200 and +300 make 1500. The single expected call
  // shows that nothing is reported while typing.
  for (const key of ['+', '3', '0', '0']) await user.click(screen.getByRole('button', { name: key }));
  await user.click(screen.getByTestId('layer-close-button'));
  expect(onChange.mock.calls).toEqual([['1500']]);
});

it('computes the result with Enter, then takes it with another Enter', async () => {
  const { user, onChange, onClose } = open();
  // The display puts an invisible direction mark before the expression, which is removed for
  // comparing.
  const display = () => screen.getByTestId('calculator-display').textContent?.replace(/[\u2066-\u2069]/g, '');
  // An Arabic digit is typed on purpose; it must arrive as a plain 3.
  await user.keyboard('+٣');
  await user.click(screen.getByRole('button', { name: '5' }));
  expect(display()).toBe('1200+35');
  await user.keyboard('{Enter}');
  expect(display()).toBe('1235');
  expect(onClose).not.toHaveBeenCalled();
  await user.keyboard('{Enter}');
  expect(onChange.mock.calls).toEqual([['1235']]);
  expect(onClose).toHaveBeenCalledOnce();
});

// The first case reads the point as a separator of thousands. In the second, 9/8 is 1.125 and is
// kept as 1.1250, so that times 8 it gives 9; read as 1125 it would give 9000.
it.each([
  ['C250.000{Enter}', '250000'],
  ['C9/8{Enter}*8{Enter}{Enter}', '9'],
])('takes %s for %s', async (typed, result) => {
  const { user, onChange } = open();
  await user.keyboard(typed);
  expect(onChange.mock.calls).toEqual([[result]]);
});

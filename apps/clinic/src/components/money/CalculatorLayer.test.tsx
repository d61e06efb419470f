import { cleanup, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, expect, it, vi } from 'vitest';
import { windowMetrics } from '../../../test/windowMetrics';
import { CalculatorLayer } from './CalculatorLayer';

afterEach(cleanup);

it('hands its result over in whatever way it is left', async () => {
  const user = userEvent.setup();
  const onChange = vi.fn();
  render(
    <SafeAreaProvider initialMetrics={windowMetrics}>
      <CalculatorLayer value="1200" onChange={onChange} isOpen onClose={() => {}} />
    </SafeAreaProvider>,
  );
  for (const key of ['+', '3', '0', '0']) await user.click(screen.getByRole('button', { name: key }));
  await user.click(screen.getByTestId('layer-close-button'));
  expect(onChange.mock.calls).toEqual([['1500']]);
});

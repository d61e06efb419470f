import { cleanup, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, expect, it, vi } from 'vitest';
import { CalculatorLayer } from './CalculatorLayer';

afterEach(cleanup);

const metrics = { frame: { x: 0, y: 0, width: 390, height: 844 }, insets: { top: 0, left: 0, right: 0, bottom: 0 } };

it('hands its result over in whatever way it is left', async () => {
  const user = userEvent.setup();
  const onChange = vi.fn();
  render(
    <SafeAreaProvider initialMetrics={metrics}>
      <CalculatorLayer value="1200" onChange={onChange} isOpen onClose={() => {}} />
    </SafeAreaProvider>,
  );
  for (const key of ['+', '3', '0', '0']) await user.click(screen.getByRole('button', { name: key }));
  await user.click(screen.getByTestId('layer-close-button'));
  expect(onChange.mock.calls).toEqual([['1500']]);
});

import { cleanup, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, expect, it } from 'vitest';
import { windowMetrics } from '../../../test/windowMetrics';
import { LocaleProvider } from '../../library/locale/LocaleProvider';
import { type PlainDateTime, Temporal } from '../../utils/plainDates';
import type { PlainDateRange } from './dateRange';
import { PlainDateRangePicker, PlainDateTimePicker } from './pickers';

afterEach(cleanup);

function Pickers() {
  const [moment, setMoment] = useState<PlainDateTime | null>(Temporal.PlainDateTime.from('2030-03-05T15:30'));
  const [range, setRange] = useState<PlainDateRange | null>(null);
  return (
    <SafeAreaProvider initialMetrics={windowMetrics}>
      <LocaleProvider locale="ar-SY-u-nu-latn">
        <PlainDateTimePicker value={moment} onChange={setMoment} testID="moment" />
        <PlainDateRangePicker value={range} onChange={setRange} testID="range" />
      </LocaleProvider>
    </SafeAreaProvider>
  );
}

it('shows in its calendar what is chosen beside it', async () => {
  const user = userEvent.setup();
  const today = () => screen.getByTestId(`day-${Temporal.Now.plainDateISO()}`);
  render(<Pickers />);
  await user.click(screen.getByTestId('moment-open'));
  await user.click(await screen.findByRole('radio', { name: 'اليوم' }));
  expect(today().getAttribute('aria-pressed')).toBe('true');
  await user.click(screen.getByRole('button', { name: 'تمّ' }));

  const chooseToday = async () => {
    await user.click(screen.getByTestId('range'));
    await user.click(await screen.findByRole('radio', { name: 'اليوم' }));
  };
  await chooseToday();
  await chooseToday();
  expect(today().getAttribute('aria-pressed')).toBe('false');
});

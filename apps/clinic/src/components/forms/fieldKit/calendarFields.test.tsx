/*
 * Runs the three calendar fields inside a real form with its footer, and checks both directions
 * between what the form holds and what the inputs show. Each test calls `open`, which renders the
 * form and returns helpers to read, type and save. The time zone is fixed before each test, since
 * the expected instants depend on it.
 */
import { cleanup, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { timeZone$ } from '#/library/locale/deviceLocale';
import { LocaleProvider } from '#/library/locale/LocaleProvider';
import { isMouseDrivenUi$ } from '#/library/theme/scaling';
import { windowMetrics } from '#test/windowMetrics';
import { DateOnlyPickerField, DatePickerField, TimePickerField } from './calendarFields';
import { EnhancedForm, type FormValues } from './EnhancedForm';
import { Footer } from './FormLayer';

/**
 * Read while the module loads, before `beforeEach` changes the zone, so that `afterEach` can put
 * the host's own zone back.
 */
const home = Intl.DateTimeFormat().resolvedOptions().timeZone;
beforeEach(() => {
  process.env.TZ = 'Asia/Damascus';
  timeZone$.set('Asia/Damascus');
  isMouseDrivenUi$.set(true);
});
afterEach(() => {
  cleanup();
  process.env.TZ = home;
});

const open = (initialValues: object) => {
  // Returning undefined makes final-form count the submission as successful.
  const saved = vi.fn((_: object) => undefined);
  render(
    <SafeAreaProvider initialMetrics={windowMetrics}>
      <LocaleProvider locale="ar-SY-u-nu-latn-hc-h23" hourCycle="h23">
        <EnhancedForm onSubmit={saved} initialValues={initialValues}>
          <DatePickerField<FormValues> name="moment" label="اللحظة" isClearable />
          <DateOnlyPickerField<FormValues> name="day" label="اليوم" />
          <TimePickerField<FormValues> name="time" label="الوقت" />
          <Footer />
        </EnhancedForm>
      </LocaleProvider>
    </SafeAreaProvider>,
  );
  const user = userEvent.setup();
  return {
    user,
    field: (label: string) => screen.getByLabelText<HTMLInputElement>(label),
    type: async (label: string, text: string) => {
      await user.clear(screen.getByLabelText(label));
      await user.type(screen.getByLabelText(label), text);
    },
    save: async () => {
      // If a save is refused, this returns the values of the call before it, or undefined if there
      // was none.
      await user.click(screen.getByTestId('form-save'));
      return saved.mock.lastCall?.[0];
    },
  };
};

const STORED = '2025-03-04T22:30:45.000Z';

it('shows stored instants in the local time zone, and saves them unchanged', async () => {
  const { field, save } = open({ moment: STORED, day: STORED, time: { hour: 9, minute: 5 } });
  // Compares numbers only, so separators and leading zeros don't matter: 22:30 UTC is 1:30 on the
  // next day in Damascus, three hours ahead.
  const numbers = (label: string) => field(label).value.match(/\d+/g)?.map(Number);
  expect([numbers('اللحظة'), numbers('اليوم'), numbers('الوقت')]).toEqual([
    [5, 3, 2025, 1, 30],
    [5, 3, 2025],
    [9, 5],
  ]);
  // The seconds survive although no input shows them, because an untouched field must not write
  // its value back.
  expect(await save()).toEqual({ moment: STORED, day: STORED, time: { hour: 9, minute: 5 } });
});

it('stores what is entered as instants, a time as it is, and a cleared date as nothing', async () => {
  const { user, type, save } = open({});
  await type('اللحظة', '6/3/2025 14:20');
  await type('اليوم', '6/3/2025');
  await type('الوقت', '14:20');
  // Midnight on 6 March in Damascus is 21:00 UTC on 5 March, so the stored day looks one earlier.
  expect(await save()).toEqual({
    moment: '2025-03-06T11:20:00.000Z',
    day: '2025-03-05T21:00:00.000Z',
    time: { hour: 14, minute: 20 },
  });
  // `getByRole` throws on several matches, so only the clearable field may offer this button.
  await user.click(screen.getByRole('button', { name: 'تفريغ الحقل' }));
  expect(await save()).toMatchObject({ moment: null });
});

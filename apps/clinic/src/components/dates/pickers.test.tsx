/*
 * Renders the pickers of dates, times and ranges and works them by clicks, typed text, keys and
 * the browser's back, then checks the field, the calendar and the values that reach onChange.
 * Pickers starts with a chosen moment and no range, while EmptyFields starts with nothing chosen
 * and prints its three values in a status paragraph. Tests that type straight into the field or
 * move by keys set isMouseDrivenUi$ before they render; others use the input inside the opened
 * layer.
 */
import { cleanup, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, expect, it, vi } from 'vitest';
import { startBrowserBack } from '#/device/browserBack';
import { LocaleProvider } from '#/library/locale/LocaleProvider';
import { isMouseDrivenUi$ } from '#/library/theme/scaling';
import { type PlainDate, type PlainDateTime, type PlainTime, Temporal } from '#/utils/plainDates';
import { windowMetrics } from '#test/windowMetrics';
import type { PlainDateRange } from './dateRange';
import { PlainDateRangePicker } from './PlainDateRangePicker';
import { PlainDatePicker, PlainDateTimePicker, PlainTimePicker } from './pickers';

// The clock and isMouseDrivenUi$ outlive a test, so both are set back here. useRealTimers also
// undoes a setSystemTime that was called without fake timers.
afterEach(() => {
  cleanup();
  vi.useRealTimers();
  isMouseDrivenUi$.set(false);
});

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

it('shows a day that is chosen by a pill in the calendar', async () => {
  const user = userEvent.setup();
  // A function, because nothing is rendered yet at this point.
  const today = () => screen.getByTestId(`day-${Temporal.Now.plainDateISO()}`);
  render(<Pickers />);
  await user.click(screen.getByTestId('moment-open'));
  await user.click(await screen.findByRole('radio', { name: 'اليوم' }));
  // A pill of this picker sets the date without closing the layer, so the calendar can still be
  // read.
  expect(today().getAttribute('aria-pressed')).toBe('true');
});

// The text is typed over 5 March 2030, 15:30. Without a date separator it is tried as a time and
// keeps the date, while "6/3" is a date and keeps 15:30. There is no 13th month, so "12/13" stays
// in the field as it was typed.
it.each([
  ['9', '05/03/2030 9:00 ص'],
  ['3:10', '05/03/2030 3:10 م'],
  ['٤ م', '05/03/2030 4:00 م'],
  ['6/3', '06/03/2030 3:30 م'],
  ['6/3/2030 9 ص', '06/03/2030 9:00 ص'],
  ['12/13', '12/13'],
])('reads %s, typed over a date with its time, as %s', async (typed, moment) => {
  isMouseDrivenUi$.set(true);
  // The system's year differs from the year of the value, so a result in 2030 shows that a missing
  // year comes from the value.
  vi.setSystemTime('2031-01-10');
  const user = userEvent.setup();
  render(<Pickers />);
  const field = screen.getByTestId<HTMLInputElement>('moment');
  await user.clear(field);
  await user.type(field, typed);
  await user.tab();
  // The formatted text may hold right-to-left marks and Arabic commas, which are removed before
  // the comparison.
  expect(field.value.replace(/[\u200f،]/g, '')).toBe(moment);
});

// The clock stands in 2027, so the year 2026 can come only from the chosen value or, where there
// is none, from initialViewValue, which then serves the parser as the former date.
it.each([
  ['chosen', { value: Temporal.PlainDate.from('2026-09-01') }],
  ['shown', { value: null, initialViewValue: Temporal.PlainDate.from('2026-09-01') }],
])('reads a day without its year as one of the year that is %s', async (_, days) => {
  vi.setSystemTime('2027-04-10');
  const user = userEvent.setup();
  const onChange = vi.fn();
  render(
    <SafeAreaProvider initialMetrics={windowMetrics}>
      <LocaleProvider locale="ar-SY-u-nu-latn">
        <PlainDatePicker {...days} tense="near" onChange={onChange} testID="day" />
      </LocaleProvider>
    </SafeAreaProvider>,
  );
  await user.click(screen.getByTestId('day'));
  // It takes the place of the chosen date.
  await user.type(await screen.findByTestId('day-typed'), '8/9');
  // Each typed key may call onChange, so only the last call belongs to the whole text. It is a
  // list of one argument, which String turns into that date's ISO form.
  expect(String(onChange.mock.lastCall)).toBe('2026-09-08');
});

it('clears a range whose pill is pressed again', async () => {
  const user = userEvent.setup();
  render(<Pickers />);
  // The second run finds a range that already equals the pill of today, which is the case under
  // test.
  const chooseToday = async () => {
    await user.click(screen.getByTestId('range'));
    await user.click(await screen.findByRole('radio', { name: 'اليوم' }));
  };
  await chooseToday();
  await chooseToday();
  // getByTestId throws if the day is missing, so this also needs the calendar to be shown after
  // the second press.
  const today = screen.getByTestId(`day-${Temporal.Now.plainDateISO()}`);
  expect(today.getAttribute('aria-pressed')).toBe('false');
});

it('opens on the chosen day, and moves through the calendar by arrow keys', async () => {
  isMouseDrivenUi$.set(true);
  const user = userEvent.setup();
  render(<Pickers />);
  // Days are told by their test id, and other elements by their text.
  const focused = () => document.activeElement?.getAttribute('data-testid') ?? document.activeElement?.textContent;
  await user.click(screen.getByTestId('moment-open'));
  await waitFor(() => expect(focused()).toBe('day-2030-03-05'));
  // Up goes back a week, from 5 March to 26 February, and left goes on by one day.
  await user.keyboard('{ArrowUp}{ArrowLeft}');
  expect(focused()).toBe('day-2030-02-27');
  // Two steps back lead from the days to the control that opens the months, and after Enter two
  // steps forward lead into their grid.
  await user.tab({ shift: true });
  await user.tab({ shift: true });
  await user.keyboard('{Enter}');
  await user.tab();
  await user.tab();
  // A row holds three months, so down leads from February to May. Enter takes that month and
  // returns to its days, with the 27th kept.
  await user.keyboard('{ArrowDown}{Enter}');
  expect(focused()).toBe('day-2030-05-27');
  // The Enter before this one chose only the month; this one takes the focused day.
  await user.keyboard('{Enter}');
  expect(screen.getByTestId('day-2030-05-27').getAttribute('aria-pressed')).toBe('true');
});

it('calls `onChange` for the pill of today also if today is chosen already', async () => {
  const user = userEvent.setup();
  const onChange = vi.fn();
  render(
    <SafeAreaProvider initialMetrics={windowMetrics}>
      <LocaleProvider locale="ar-SY-u-nu-latn">
        <PlainDatePicker value={Temporal.Now.plainDateISO()} onChange={onChange} testID="day" />
      </LocaleProvider>
    </SafeAreaProvider>,
  );
  await user.click(screen.getByTestId('day-open'));
  await user.click(await screen.findByRole('radio', { name: 'اليوم' }));
  // Where the pressed label matches no pill, the handler falls back to the selected one, so a
  // repeated press still reports its date.
  expect(onChange).toHaveBeenCalledOnce();
});

/**
 * Array join writes null as an empty text, so the trimmed status shows just the values that are
 * set.
 */
function EmptyFields() {
  const [day, setDay] = useState<PlainDate | null>(null);
  const [time, setTime] = useState<PlainTime | null>(null);
  const [moment, setMoment] = useState<PlainDateTime | null>(null);
  const tomorrow = Temporal.Now.plainDateISO().add({ days: 1 });
  // Today counts as past too, so the empty picker of a date and time has to begin on tomorrow.
  const isPast = (date: PlainDate) => Temporal.PlainDate.compare(date, tomorrow) < 0;
  return (
    <SafeAreaProvider initialMetrics={windowMetrics}>
      <LocaleProvider locale="ar-SY-u-nu-latn-hc-h23" hourCycle="h23">
        <PlainDatePicker value={day} onChange={setDay} testID="day" />
        <PlainTimePicker value={time} onChange={setTime} testID="time" />
        <PlainDateTimePicker value={moment} onChange={setMoment} isDateUnavailable={isPast} testID="moment" />
        <p role="status">{[day, time, moment].join(' ')}</p>
      </LocaleProvider>
    </SafeAreaProvider>
  );
}

it('takes what an empty picker shows when its button is pressed', async () => {
  const user = userEvent.setup();
  render(<EmptyFields />);
  const done = async () => {
    await user.click(screen.getByRole('button', { name: 'تمّ' }));
    // With hidden set, the status is found also while it is outside the accessibility tree.
    return screen.getByRole('status', { hidden: true }).textContent?.trim();
  };
  await user.click(screen.getByTestId('time-open'));
  expect(await screen.findByRole('button', { name: 'الساعة: 9' })).toBeDefined();
  // Nine o'clock was only shown until now; the button hands it to onChange.
  expect(await done()).toBe('09:00:00');

  // This picker can't be cleared, so erasing its text keeps the value and leaves an empty draft.
  // The button then drops the draft, and the field shows the time again.
  await user.clear(screen.getByTestId('time'));
  await user.click(screen.getByTestId('time-open'));
  expect(await done()).toBe('09:00:00');
  expect(screen.getByTestId<HTMLInputElement>('time').value).not.toBe('');

  await user.click(screen.getByTestId('moment-open'));
  const tomorrow = Temporal.Now.plainDateISO().add({ days: 1 });
  expect((await screen.findByTestId(`day-${tomorrow}`)).getAttribute('aria-pressed')).toBe('true');
  // The day is still null, so the status begins with the time from the steps above.
  expect(await done()).toBe(`09:00:00 ${tomorrow}T09:00:00`);
});

it('leads Tab from field to field, and opens the picker by Alt and the arrow', async () => {
  isMouseDrivenUi$.set(true);
  const user = userEvent.setup();
  render(<EmptyFields />);
  await user.click(screen.getByTestId('day'));
  // No click comes between the two texts, so a single Tab has to lead from the date into the input
  // of the time.
  await user.keyboard('5/3/1990{Tab} 10{Tab}');
  expect(screen.getByRole('status').textContent?.trim()).toBe('1990-03-05 10:00:00');
  // The last Tab had moved on from the time, so Shift and Tab return to it before Alt and the
  // arrow open its picker.
  await user.keyboard('{Shift>}{Tab}{/Shift}{Alt>}{ArrowDown}{/Alt}');
  await screen.findByRole('button', { name: 'الساعة: 10' });
  await user.keyboard('{Escape}');
  await waitFor(() => expect(document.activeElement).toBe(screen.getByTestId('time')));
});

it('opens the calendar by a touch anywhere in the field, with the clinic’s week and an input to type in', async () => {
  const user = userEvent.setup();
  render(<EmptyFields />);
  await user.click(screen.getByTestId('day'));
  const typed = await screen.findByTestId('day-typed');
  const calendar = screen.getByRole('dialog').textContent ?? '';
  // The narrow names from Saturday to Friday. They are joined without spaces, as textContent puts
  // nothing between elements.
  const weekdays = ['س', 'ح', 'ن', 'ث', 'ر', 'خ', 'ج'];
  expect(calendar).toContain(weekdays.join(''));
  await user.type(typed, '5.3.1990');
  // Each key is parsed as it is typed, so the calendar has turned to the day before Enter is
  // pressed.
  expect(screen.getByTestId('day-1990-03-05').getAttribute('aria-pressed')).toBe('true');
  await user.keyboard('{Enter}');
  expect(screen.queryByRole('dialog')).toBeNull();
  expect(screen.getByRole('status').textContent?.trim()).toBe('1990-03-05');
  expect(screen.getByTestId<HTMLInputElement>('day').value.replace(/[^\d/]/g, '')).toBe('5/3/1990');
});

it('leads back from the minutes to the hours, and from the months to the days, before it closes', async () => {
  startBrowserBack();
  // Puts entries into the history, so that going back has somewhere to lead.
  for (const path of ['/patients', '/patients/1']) history.pushState({}, '', path);
  const user = userEvent.setup();
  render(<Pickers />);
  const isShown = (name: RegExp) => screen.getByRole('button', { name }).getAttribute('aria-pressed') === 'true';
  await user.click(screen.getByTestId('moment-open'));
  await user.click(await screen.findByRole('button', { name: /^الدقيقة/ }));
  // Each step back undoes one level: first the minutes, later the months, and the layer itself
  // only when neither is left.
  history.back();
  await waitFor(() => expect(isShown(/^الساعة/)).toBe(true));

  await user.click(screen.getByRole('button', { name: 'آذار 2030' }));
  expect(screen.queryByTestId('day-2030-03-05')).toBeNull();
  history.back();
  await screen.findByTestId('day-2030-03-05');

  history.back();
  // Going back takes effect asynchronously, so the closing is waited for.
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
});

it('stays open over a typed date that does not exist, and says so, but not of an erased one', async () => {
  const user = userEvent.setup();
  render(<EmptyFields />);
  await user.click(screen.getByTestId('day'));
  const typed = await screen.findByTestId('day-typed');
  // Returns the unfinished assertion, so each caller states whether the message is expected.
  // getByRole also throws if the layer has closed.
  const expectError = () => expect(screen.getByRole('dialog').textContent?.includes('لا يوجد تاريخ أو وقت كهذا'));
  // This date exists, so Enter closes the layer, and the next click opens it over a chosen value.
  await user.type(typed, '5.4.1990{Enter}');
  await user.click(screen.getByTestId('day'));
  await user.clear(await screen.findByTestId('day-typed'));
  // Erasing a value that can't be cleared marks the draft as unreadable, but the message also
  // requires text that isn't blank.
  expectError().toBe(false);
  // April has 30 days, so the text gives no date, and Enter leaves both the draft and the layer in
  // place.
  await user.type(screen.getByTestId('day-typed'), '31.4.1990{Enter}');
  expectError().toBe(true);
});

// Seen from 22 December 2026, the two nearest dates show their weekday and no year, even across
// the turn of the year. August 2027 shows both, and 1988 shows its year without a weekday.
it.each([
  ['2026-12-24', 'الخميس24 كانون الأول', '24/12/2026'],
  ['2027-01-04', 'الاثنين4 كانون الثاني', '4/1/2027'],
  ['2027-08-04', 'الأربعاء4 آب 2027', '4/8/2027'],
  ['1988-03-14', '14 آذار 1988', '14/3/1988'],
])('shows %s in words, and in numbers while somebody types', async (day, words, numbers) => {
  // Only Date is faked: user-event waits on real timers between its actions and would hang if
  // those stood still.
  vi.useFakeTimers({ now: new Date('2026-12-22T12:00:00'), toFake: ['Date'] });
  isMouseDrivenUi$.set(true);
  const user = userEvent.setup();
  render(
    <SafeAreaProvider initialMetrics={windowMetrics}>
      <LocaleProvider locale="ar-SY-u-nu-latn">
        <PlainDatePicker value={Temporal.PlainDate.from(day)} onChange={() => undefined} testID="day" />
      </LocaleProvider>
    </SafeAreaProvider>,
  );
  const input = screen.getByTestId<HTMLInputElement>('day');
  // The parts are in the DOM in reverse order.
  const read = () => [...(input.nextElementSibling?.firstElementChild?.children ?? [])].reverse();
  expect(
    read()
      .map((part) => part.textContent)
      .join(''),
  ).toBe(words);
  await user.click(input);
  // The words stand in an element after the input. It goes away once typing can begin, and the
  // input's own value shows the numbers.
  expect(input.nextElementSibling).toBeNull();
  expect(input.value.replace(/[^\d/]/g, '')).toBe(numbers);
});

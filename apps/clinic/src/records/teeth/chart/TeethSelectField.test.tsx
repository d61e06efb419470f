/*
 * Tests the field inside a real form, from the press on a tooth to the form's value. `open`
 * renders the form, opens the chart and returns helpers that look up the elements afresh on each
 * call, so they see the current state. The tests cover the order of selection, the state of the
 * buttons and the discarding of a draft.
 */
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import type { FormApi } from 'final-form';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, expect, it } from 'vitest';
import { EnhancedForm } from '#/components/forms/fieldKit/EnhancedForm';
import { windowMetrics } from '#test/windowMetrics';
import type { ToothId } from '../toothIds';
import { TeethSelectField } from './TeethSelectField';

// `screen` searches the whole document, so a form left over from one test would give the next one
// duplicate matches.
afterEach(cleanup);

const open = async (initialValues: { teeth?: ToothId[] | ToothId }) => {
  // Assigned by the form's render function below, before `open` returns it.
  let form!: FormApi;
  render(
    <SafeAreaProvider initialMetrics={windowMetrics}>
      <EnhancedForm onSubmit={() => undefined} initialValues={initialValues}>
        {(state) => {
          form = state.form;
          // The fixed numbering system makes names such as "السن 36" independent of the clinic's
          // setting.
          return <TeethSelectField<{ teeth: ToothId[] }> name="teeth" label="الأسنان" numberingSystem="iso_3950" />;
        }}
      </EnhancedForm>
    </SafeAreaProvider>,
  );
  // The chart loads lazily, so after the click it has to wait for a tooth to appear.
  const openChart = async () => {
    fireEvent.click(screen.getByRole('button', { name: 'اختيار الأسنان' }));
    await screen.findByTestId('tooth-Tooth36');
  };
  await openChart();
  return {
    openChart,
    form,
    // Reads the form, not the chart, and so shows only what was saved.
    saved: () => form.getState().values.teeth,
    tooth: (number: number) => screen.getByRole('checkbox', { name: `السن ${number}` }),
    button: (name: string) => screen.getByRole('button', { name }),
    // Lists the teeth in document order, not in the order of selection, and gives an empty list
    // when none is checked.
    chosen: () => screen.queryAllByRole('checkbox', { checked: true }).map((tooth) => tooth.dataset.tooth),
  };
};

it('saves teeth in the order of their selection, by keyboard or by press', async () => {
  const { tooth, button, saved } = await open({});
  const user = userEvent.setup();
  // 32 permanent and 20 primary teeth, as both dentitions are shown by default.
  expect(screen.getAllByRole('checkbox')).toHaveLength(52);
  fireEvent.click(tooth(11));
  tooth(36).focus();
  // Space selects 36, the arrow moves to 37, Enter selects it, the next arrow moves to 38 and
  // Space selects that.
  await user.keyboard(' {ArrowRight}{Enter}{ArrowRight} ');
  await user.tab();
  expect(document.activeElement).toBe(button('مسح الكل'));
  // The chart is a single tab stop: going back returns to the tooth that had the focus last.
  await user.tab({ shift: true });
  expect(document.activeElement).toBe(tooth(38));
  expect(saved()).toBeUndefined();
  fireEvent.click(button('حفظ'));
  expect(saved()).toEqual(['Tooth11', 'Tooth36', 'Tooth37', 'Tooth38']);
});

it('enables save and reset only if the selection differs, in whatever order', async () => {
  const { tooth, button, chosen, saved } = await open({ teeth: ['Tooth36', 'Tooth37'] });
  const isOff = (name: string) => button(name).matches(':disabled, [aria-disabled="true"]');
  fireEvent.click(tooth(36));
  expect([isOff('حفظ'), isOff('إعادة تعيين')]).toEqual([false, false]);
  // The selection is now 37, 36, which counts as equal to the initial 36, 37.
  fireEvent.click(tooth(36));
  expect([isOff('حفظ'), isOff('إعادة تعيين')]).toEqual([true, true]);
  fireEvent.click(button('مسح الكل'));
  expect([chosen(), isOff('مسح الكل')]).toEqual([[], true]);
  fireEvent.click(button('إعادة تعيين'));
  expect(chosen()).toEqual(['Tooth36', 'Tooth37']);
  fireEvent.click(button('مسح الكل'));
  fireEvent.click(button('حفظ'));
  expect(saved()).toEqual([]);
});

it.each(['إلغاء الأمر', 'إغلاق'])('discards an unsaved selection: %s', async (way) => {
  const { tooth, button, chosen, saved, form, openChart } = await open({ teeth: 'Tooth11' });
  fireEvent.click(tooth(12));
  fireEvent.click(button(way));
  // The form keeps the single ID as it was given, not turned into a list.
  expect(saved()).toBe('Tooth11');
  await openChart();
  expect(chosen()).toEqual(['Tooth11']);
  fireEvent.click(button(way));
  // A change from outside while the layer is closed must show at the next opening, which proves
  // that no old draft is left.
  act(() => form.change('teeth', ['Tooth21']));
  await openChart();
  expect(chosen()).toEqual(['Tooth21']);
});

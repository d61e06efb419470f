/*
 * Shows tooth lists in a test clinic and checks their text, the labels of Palmer's corners, the
 * tooltip and the focus. Each test gets a newly opened clinic, and most find the list by its test
 * id.
 */
import { onlineManager } from '@tanstack/react-query';
import { screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { openTestClinic } from '#test/openTestClinic';
import { ToothNumberList } from './ToothNumberList';
import { isPrimaryToothId, isUpperToothId, type ToothId, type ToothNumberingSystem, toothIds } from './toothIds';
import { useUpdateToothNumberingSystem } from './useToothNumberingSystem';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
});
// The online state is shared by the whole module, so it is reset here, even after a failed test.
// Returning the result of `close` lets Vitest wait for it.
afterEach(() => {
  onlineManager.setOnline(true);
  return clinic.close();
});

const shown = async () => (await screen.findByTestId('teeth')).textContent;

/**
 * The mutation hook needs the clinic's providers, so a button within the rendered tree calls it.
 */
function Choice({ system }: { system: ToothNumberingSystem }) {
  const { mutate } = useUpdateToothNumberingSystem();
  return (
    <button type="button" onClick={() => mutate(system)}>
      {system}
    </button>
  );
}

it('uses the clinic’s numbering system, also when it is changed without a network', async () => {
  // Set before anything is rendered, so that both changes below are made offline.
  onlineManager.setOnline(false);
  const user = await clinic.show(
    <>
      <ToothNumberList value={['Tooth16']} testID="teeth" />
      <Choice system="uns" />
      <Choice system="palmer" />
    </>,
  );
  expect(await shown()).toBe('16');
  // The same tooth has a different number in each system: 16 at first, then 3, then 6.
  for (const [system, number] of [
    ['uns', '3'],
    ['palmer', '6'],
  ] as const) {
    await user.click(screen.getByText(system));
    // Each attempt syncs again before it reads the text, until the new number appears.
    await waitFor(async () => {
      await clinic.sync();
      expect(await shown()).toBe(number);
    });
  }
  // The second choice must overwrite the first, not add another row.
  const rows = await clinic.db.selectFrom('organization_preferences').select('tooth_numbering_system').execute();
  expect(rows).toEqual([{ tooth_numbering_system: 'palmer' }]);
});

/**
 * The first digit is the quadrant, and 1 and 2 are the upper ones of the permanent teeth.
 */
const upperPermanent = toothIds.filter((tooth) => /Tooth[12]/.test(tooth));

// The order of the value doesn't matter, only that of the quadrants: upper right "A", upper left
// "1E", lower right "6" and lower left "1" give "A1E61". A complete set is named instead and gets
// no corner.
it.each<[readonly ToothId[], text: string, corners: string[]]>([
  [['Tooth11', 'Tooth12', 'Tooth18'], '821', ['8 2 1 أعلى اليمين']],
  [
    ['Tooth46', 'Tooth31', 'Tooth65', 'Tooth21', 'Tooth51'],
    'A1E61',
    ['A أعلى اليمين', '1 E أعلى اليسار', '6 أسفل اليمين', '1 أسفل اليسار'],
  ],
  [[...upperPermanent, 'Tooth31'], 'كل الأسنان العلوية الدائمة و1', ['1 أسفل اليسار']],
  [toothIds, 'كل الأسنان الدائمة والمؤقّتة', []],
])('puts %j into the corners of Palmer’s cross', async (value, text, corners) => {
  await clinic.show(<ToothNumberList value={value} numberingSystem="palmer" testID="teeth" />);
  expect(await shown()).toBe(text);
  expect(screen.queryAllByRole('img').map((corner) => corner.getAttribute('aria-label'))).toEqual(corners);
});

it('shows the chart in a tooltip', async () => {
  const user = await clinic.show(<ToothNumberList value={['Tooth16']} testID="teeth" />);
  await user.hover(await screen.findByTestId('teeth'));
  const chart = await screen.findByRole('tooltip');
  // Tooth 48 isn't in the value, so its number can come only from the chart.
  await waitFor(() => expect(chart.textContent).toContain('48'));
});

it('can’t be focused without a tooltip', async () => {
  const user = await clinic.show(<ToothNumberList value={['Tooth16']} hasTooltip={false} testID="teeth" />);
  const teeth = await screen.findByTestId('teeth');
  // With a tooltip, the list would be a tab stop, so that the keyboard can reach the chart.
  await user.tab();
  expect(document.activeElement).not.toBe(teeth);
});

it('renders two complete sets whose names share words', async () => {
  // React reports duplicate keys through `console.error`, so the spy must be in place before the
  // list is rendered.
  const report = vi.spyOn(console, 'error');
  const teeth = toothIds.filter((tooth) => isUpperToothId(tooth) || isPrimaryToothId(tooth));
  await clinic.show(<ToothNumberList value={teeth} testID="teeth" />);
  expect(await shown()).toBe('كل الأسنان العلوية وكل الأسنان السفلية المؤقّتة');
  // Each name is one element, so that the second is left out as a whole if there is no room.
  expect(screen.getByText('وكل الأسنان السفلية المؤقّتة')).toBeDefined();
  expect(report).not.toHaveBeenCalled();
  report.mockRestore();
});

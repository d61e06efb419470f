/*
 * Renders the legend with real locale formatters and reads the shares back from its text. Whether
 * the interface is driven by a mouse or by touch is state outside the component, so tests that
 * change it rely on the reset after each test.
 */
import { cleanup, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { Text } from 'react-native';
import { afterEach, expect, it } from 'vitest';
import { polyfillIntl } from '#/device/intl';
import { LocaleProvider } from '#/library/locale/LocaleProvider';
import { isMouseDrivenUi$ } from '#/library/theme/scaling';
import { Legend } from './Legend';

await polyfillIntl('ar');

afterEach(() => {
  cleanup();
  // `cleanup` doesn't touch this observable; without the reset, the touch setting would leak into
  // later tests.
  isMouseDrivenUi$.set(true);
});

const show = (values: readonly number[], showPercentages?: boolean) =>
  render(
    <LocaleProvider locale="ar-SY-u-nu-latn">
      <Legend
        showPercentages={showPercentages}
        data={values.map((value, index) => ({
          name: `part ${index + 1}`,
          value,
          color: '#123456',
          endText: <Text>US$</Text>,
        }))}
      />
    </LocaleProvider>,
  );

// Shares are of the net total: 1200 + 640 - 35 = 1805, so -35 is -2%. A total of 0 or less gives
// no shares.
it.each([
  [
    [1200, 640, -35],
    ['66%', '35%', '-2%'],
  ],
  [[70], ['100%']],
  [
    [999, -1],
    ['100%', '0%'],
  ],
  [[50, -50], []],
  [[50, -80], []],
])('shows the shares of %j', (values, shares) => {
  const { container } = show(values);
  // Drops the direction marks that keep a minus on its side.
  const text = container.textContent?.replace(/[^\w%()-]/g, '');
  // Takes what stands between brackets; `match` gives null where there is none.
  expect(text?.match(/(?<=\().*?(?=\))/g) ?? []).toEqual(shares);
});

it('shows no shares where the caller wants none', () => {
  expect(show([60, 40], false).container.textContent).not.toContain('%');
});

it('shows only the first of many parts on touch screens, and all of them on request', async () => {
  isMouseDrivenUi$.set(false);
  show(Array.from({ length: 300 }, () => 1));
  expect(screen.queryByText('part 11')).toBeNull();
  await userEvent.click(screen.getByText('عرض الكل (300)'));
  expect(await screen.findByText('part 300')).toBeTruthy();
});

/*
 * Checks the words that an amount renders to: a whole number, a fraction given as hundredths, a
 * product that floating-point arithmetic leaves just below 435, and null, which renders nothing.
 */
import { cleanup, render } from '@testing-library/react';
import { afterEach, expect, it } from 'vitest';
import { polyfillIntl } from '#/device/intl';
import { LocaleProvider } from '#/library/locale/LocaleProvider';
import { AmountInWords } from './AmountInWords';

await polyfillIntl('ar');
afterEach(cleanup);

it.each([
  [150, 'مائة وخمسون'],
  [2.5, 'اثنان و50/100'],
  [4.35 * 100, 'أربعمائة وخمسة وثلاثون'],
  [null, ''],
])('says %s as the field shows it', (amount, words) => {
  const { container } = render(
    <LocaleProvider locale="ar-SY-u-nu-latn">
      <AmountInWords amount={amount} />
    </LocaleProvider>,
  );
  expect(container.textContent).toBe(words);
});

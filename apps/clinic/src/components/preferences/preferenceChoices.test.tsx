/*
 * Checks the two radio components for settings, and the samples and examples that explain locale
 * choices. Both components go through the same steps, so they must stay interchangeable in props,
 * roles and test IDs. The expected texts contain the exact digits and separators that `Intl`
 * produces.
 */
import { cleanup, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, it, vi } from 'vitest';
import { createLocaleFormatters } from '#/library/locale/createLocaleFormatters';
import { LocaleProvider } from '#/library/locale/LocaleProvider';
import { AmountSample } from './AmountSample';
import { currencyDisplayOptions, effectiveNumberingSystem, hourCycleOptions } from './localePreferenceOptions';
import { PreferenceChoice } from './PreferenceChoice';
import { PreviewTileChoice } from './PreviewTileChoice';

// Unmounts what a test rendered, so that `screen` finds only the radios of the current one.
afterEach(cleanup);

/**
 * `PreviewTileChoice` requires a preview; null satisfies it, as nothing here looks at the picture.
 */
const options = [
  { value: 'arab', label: 'شرقية', preview: null },
  { value: 'latn', label: 'غربية', preview: null },
];
/**
 * Whether each radio is chosen, as strings in the order of the options.
 */
const state = () => screen.getAllByRole('radio').map((radio) => radio.getAttribute('aria-checked'));

it.each([
  ['tiles', PreviewTileChoice],
  ['words', PreferenceChoice],
])('as %s, shows the chosen option, and reports each press unless it is disabled', async (_, Choice) => {
  const choose = vi.fn();
  const choice = (props: object) => (
    <LocaleProvider locale="ar-SY">
      <Choice title="الأرقام" value="latn" options={options} onChange={choose} testID="digits" {...props} />
    </LocaleProvider>
  );
  // `value` stays "latn" through both presses, as the parent here never applies the reported
  // choice.
  const { rerender } = render(choice({}));
  expect(state()).toEqual(['false', 'true']);
  await userEvent.click(screen.getByTestId('digits-latn'));
  await userEvent.click(screen.getByTestId('digits-arab'));
  expect(choose.mock.calls).toEqual([['latn'], ['arab']]);

  rerender(choice({ isDisabled: true }));
  expect(state()).toEqual(['false', 'true']);
  // Skips user-event's check of `pointer-events`, which would throw if a disabled tile had them
  // turned off, before the press could be tried.
  await userEvent.click(screen.getByTestId('digits-arab'), { pointerEventsCheck: 0 });
  // Still the two calls from before the group was disabled.
  expect(choose).toHaveBeenCalledTimes(2);

  // A value that is not among the options leaves every radio unchosen, rather than marking the
  // first.
  rerender(choice({ value: 'thai' }));
  expect(state()).toEqual(['false', 'false']);
});

// The `numbering` prop outranks digits named in the locale tag: "arab" turns "ar-SY-u-nu-latn" to
// eastern digits. With "follow_locale", too, the tag's "nu-latn" gives way to the digits usual for
// "ar-SY".
it.each([
  ['ar-SY-u-nu-latn', 'arab', 'standard', '١٬٢٥٠٬٠٠٠'],
  ['ar-SY', 'latn', 'standard', '1,250,000'],
  ['ar-SY-u-nu-latn-hc-h12', 'follow_locale', 'standard', '١٬٢٥٠٬٠٠٠'],
  ['ar-SY', 'latn', 'compact', '1.25'],
] as const)('writes the sample of %s with the digits "%s", %s', (locale, numbering, notation, expected) => {
  const { container } = render(
    <AmountSample locale={locale} numbering={numbering} notation={notation} currency="USD" />,
  );
  // Looks for a part of the text only, since a currency or a unit may stand beside the number.
  expect(container.textContent).toContain(expected);
});

it.each([
  ['latn', 'ar-SY', 'latn'],
  ['follow_locale', 'ar-SY', 'arab'],
  ['follow_locale', 'en-US', 'latn'],
  ['follow_locale', 'no such tag', 'latn'],
] as const)('reads "%s" in %s as "%s"', (preference, locale, expected) => {
  expect(effectiveNumberingSystem(preference, locale)).toBe(expected);
});

it('describes clocks and amounts by examples in the reader’s digits', () => {
  const told = (options: readonly { description?: unknown }[]) => options.map(({ description }) => description);
  // Skips the first two choices, which follow the device or the locale and are described without
  // an example.
  expect(told(hourCycleOptions(createLocaleFormatters({ locale: 'ar-SY' }).hourMinuteFormatterOf)).slice(2)).toEqual([
    'مثال: ٠٩:٣٠ ص، ٠٢:٠٠ م',
    'مثال: ٠٩:٣٠، ١٤:٠٠',
  ]);
  // The short amount has a no-break space before its unit, written as an escape to be visible
  // here.
  expect(told(currencyDisplayOptions('ar-SY-u-nu-latn'))).toEqual([
    'عرض المبلغ كاملًا، مثل 1,945,500.',
    'اختصار المبالغ الكبيرة، مثل 1.95\u00a0مليون.',
  ]);
});

/*
 * Checks the classes and marks that `StyledCurrency` gives to the parts of an amount. A shared
 * helper renders one amount without a box and returns its parts as elements, and the tests compare
 * their class names, text and data attribute for different props.
 */
import { render } from '@testing-library/react';
import type { ComponentProps } from 'react';
import { expect, it } from 'vitest';
import { LocaleProvider } from '#/library/locale/LocaleProvider';
import { StyledCurrency } from './StyledCurrency';

/** What an amount puts into the text around it, if it has no box of its own. */
const show = (props: Partial<ComponentProps<typeof StyledCurrency>>) => {
  const { container } = render(
    <LocaleProvider locale="ar-SY-u-nu-latn">
      <StyledCurrency amount={12.5} currency="USD" wrapper={({ children }) => children} {...props} />
    </LocaleProvider>,
  );
  // The live collection has no `map` or `filter`, hence the copy. The count guards the loops in
  // the tests, which would pass on an empty list; 12.5 USD gives digits, decimals and symbol.
  const parts = [...container.children];
  expect(parts.length).toBeGreaterThan(2);
  return parts;
};

it('shows an amount that warns in one colour', () => {
  const parts = show({ action: 'error', italic: true, currencySymbolClassName: 'opacity-20' });
  for (const { className } of parts) expect(className).toContain('text-error-600');
  expect(parts.map(({ className }) => className).join()).not.toContain('opacity-20');
  // The symbol is the one part that stays upright.
  expect(parts.filter(({ className }) => className.includes('italic'))).toHaveLength(parts.length - 1);

  for (const { className } of show({ action: 'error', inheritColor: true })) {
    expect(className).toContain('text-error-600');
    expect(className).not.toMatch(/inherit|opacity/);
  }
  for (const { className } of show({ action: 'error', className: 'text-primary-800' })) {
    expect(className).toContain('text-primary-800');
    expect(className).not.toContain('text-error-600');
  }
});

it('keeps the tone of symbol and decimals in digits of another colour', () => {
  const parts = show({ variant: 'negative', className: 'text-primary-800' });
  const toned = parts.filter(({ className }) => className.includes('text-red-700/85'));
  // The symbol is wrapped in invisible direction marks, which are stripped before comparing.
  expect(toned.map(({ textContent }) => textContent?.replace(/[\u2068\u2069]/g, ''))).toEqual(['.50', 'US$']);
});

it('marks each part as personal, unless it is a mere price', () => {
  const areMarked = (parts: Element[]) => parts.map((part) => part.matches('[data-sensitive]'));
  // A set of one value proves that all parts agree.
  expect(new Set(areMarked(show({})))).toEqual(new Set([true]));
  expect(new Set(areMarked(show({ sensitive: false })))).toEqual(new Set([false]));
});

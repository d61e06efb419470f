import { render } from '@testing-library/react';
import type { ReactNode } from 'react';
import { expect, it } from 'vitest';
import { LocaleProvider } from '#/library/locale/LocaleProvider';
import { StyledCurrency } from './StyledCurrency';

const show = (children: ReactNode) =>
  render(<LocaleProvider locale="ar-SY-u-nu-latn">{children}</LocaleProvider>).container;

it('shows an amount that warns in one colour, without a box of its own in the text around it', () => {
  const container = show(
    <StyledCurrency
      amount={12.5}
      currency="USD"
      action="error"
      italic
      currencySymbolClassName="opacity-20"
      wrapper={({ children }) => children}
    />,
  );
  const parts = [...container.children].map(({ className }) => className);
  expect(parts.length).toBeGreaterThan(2);
  for (const part of parts) expect(part).toContain('text-error-600');
  expect(parts.join()).not.toContain('opacity-20');
  expect(parts.filter((part) => part.includes('italic'))).toHaveLength(parts.length - 1);
});

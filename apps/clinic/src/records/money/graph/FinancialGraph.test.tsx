import { render, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { LocaleProvider } from '../../../library/locale/LocaleProvider';
import { FinancialGraph, type FinancialPoint } from './FinancialGraph';

const draw = (data: FinancialPoint[], width = 640) =>
  render(
    <LocaleProvider locale="ar-SY-u-nu-latn">
      <FinancialGraph data={data} width={width} height={280} currency="USD" />
    </LocaleProvider>,
  ).container;

const [january, february] = ['كانون الثاني', 'شباط'];
const month = (x: string, income: number) => ({ x, income, expenses: 40, doctorProfit: -10 });
const startOf = (path: Element) => Number(path.getAttribute('d')?.match(/^M([\d.]+)/)?.[1]);

it('draws the first period and its income at the right', () => {
  const drawn = draw([month(january, 100), month(february, 200)]);
  const bars = [...drawn.querySelectorAll('path')].map(startOf);
  expect(bars).toHaveLength(6);
  expect(bars).toEqual(bars.toSorted((one, other) => other - one));
  expect(screen.getByRole('img').getAttribute('aria-label')).toContain(`${february}: الإيرادات 200`);
});

it('draws nothing without periods, and names of many only where there is room', () => {
  expect(draw([]).querySelector('svg')).toBeNull();
  draw(
    Array.from({ length: 12 }, (_, index) => month(`شهر ${index + 1}`, 100)),
    358,
  );
  expect(screen.getAllByText(/^شهر/).length).toBeLessThan(12);
});

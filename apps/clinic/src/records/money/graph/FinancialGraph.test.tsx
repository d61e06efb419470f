/*
 * Renders the chart and reads the bars back from their SVG paths, to check direction, order and
 * height without knowing exact pixels. Other cases cover the accessible description, an empty
 * chart, and which days get a label at a given width.
 */
import { render, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { LocaleProvider } from '#/library/locale/LocaleProvider';
import { FinancialGraph, type FinancialPoint } from './FinancialGraph';

type More = Partial<Parameters<typeof FinancialGraph>[0]>;
const draw = (data: FinancialPoint[], more: More = {}) =>
  render(
    <LocaleProvider locale="ar-SY-u-nu-latn">
      <FinancialGraph data={data} width={640} height={280} currency="USD" {...more} />
    </LocaleProvider>,
  ).container;

/** Where each bar begins, and how far it reaches up from the line of zero. */
const barsIn = (drawn: HTMLElement) =>
  [...drawn.querySelectorAll('path')].map((path) => {
    // The first entry of the match is the whole text and is skipped. Heights in SVG grow
    // downwards, so zero minus end is positive for a bar that rises.
    const [, x, zero, end] =
      path
        .getAttribute('d')
        ?.match(/^M([\d.]+) ([\d.]+)V([\d.]+)/)
        ?.map(Number) ?? [];
    return { x: x ?? 0, rise: (zero ?? 0) - (end ?? 0) };
  });

it('draws income above the line and expenses below it, period by period from the right', () => {
  const drawn = draw([
    { x: 1, income: 100, expenses: 0 },
    { x: 2, income: 0, expenses: 40 },
    { x: 3, income: 10, expenses: 0, expectedIncome: 90, expectedExpenses: 20 },
  ]);
  // Amounts of zero draw no bar, so the first two periods give one bar each and the third gives
  // three.
  const [first, second, expected, paid, owed] = barsIn(drawn);
  expect([first, second, expected, paid, owed].map((bar) => Math.sign(bar?.rise ?? 0))).toEqual([1, -1, 1, 1, -1]);
  // The expected bar reaches 10 + 90 = 100, as high as the first period's income.
  expect(first?.x).toBeGreaterThan(second?.x ?? 0);
  // What is expected begins where the paid part ends.
  expect(expected).toEqual({ ...first, x: paid?.x });
  expect(screen.getByRole('img').getAttribute('aria-label')).toMatch(/1: المقبوض 100؛ 2: المدفوع 40؛ 3: المقبوض 10/);
});

it('draws the doctors’ profit beside income and expenses', () => {
  const [income, , doctors] = barsIn(draw([{ x: 'شباط', income: 100, expenses: 40, doctorProfit: 30 }]));
  expect(doctors?.x).toBeLessThan(income?.x ?? 0);
});

it('draws nothing without periods', () => {
  expect(draw([]).querySelector('svg')).toBeNull();
});

const MONTH = Array.from({ length: 31 }, (_, index) => ({ x: index + 1, income: 0, expenses: 0 }));
// At width 320 a day gets just under 10 pixels, too few for a name, so every seventh is labelled,
// and today. Today the 23rd pushes out the 22nd beside it; today the 26th is far enough from both
// neighbours.
it.each([
  [1100, 26, MONTH.map(({ x }) => x)],
  [320, 26, [1, 8, 15, 22, 26, 29]],
  [320, 23, [1, 8, 15, 23, 29]],
])('labels the days for which there is room: width %s, today the %s.', (width, now, named) => {
  draw(MONTH, { width, now, namedEvery: 7 });
  const names = screen.getAllByText(/^\d+$/).map(({ textContent }) => Number(textContent));
  expect([...new Set(names)]).toEqual(named);
});

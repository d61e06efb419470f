/*
 * Draws income, expenses and optionally the doctors' profit as bars around a zero line, with the
 * periods running from right to left. `barsOf` turns each period into signed amounts; their
 * extremes set the vertical scale, and the longest tick text sets how much width remains for the
 * bars. From the width per period follow the bar width and the choice of names to show. The shapes
 * are SVG, while the labels and the disc of the current period are laid over them at the same
 * coordinates.
 */
import { currencyLongName } from '@quorvelane/domain/currencyNames';
import { View } from 'react-native';
import { Line, Path, Svg } from 'react-native-svg';
import { useCSSVariable } from 'uniwind';
import { useChartColors } from '#/components/charts/useChartColors';
import { useLocale } from '#/library/locale/LocaleProvider';
import { formatTick, ticksBetween } from './axisTicks';
import { ForeignLabel, RevenueLabel } from './ForeignLabel';

/** The amounts of one period; `x` is its name. */
export type FinancialPoint = {
  /**
   * Must be unique within the data: it serves as a React key and is compared with `now`.
   */
  x: string | number;
  income: number;
  /**
   * Given as a positive number; `barsOf` negates it to draw it downwards.
   */
  expenses: number;
  doctorProfit?: number;
  /**
   * Comes on top of `income` and doesn't include it.
   */
  expectedIncome?: number;
  expectedExpenses?: number;
};

type Props = {
  /** The periods in order, shown from right to left. */
  data: readonly FinancialPoint[];
  width: number;
  height: number;
  currency: string;
  /** The name of the current period. */
  now?: FinancialPoint['x'];
  /** Labels only every nth period, if there is no room for all: for days, one per week. */
  namedEvery?: number;
};

/** The series of the chart, in the order of their colours. */
export const FINANCIAL_SERIES = [
  { key: 'income', name: 'المقبوض', dotClassName: 'bg-chart-1' },
  { key: 'expenses', name: 'المدفوع', dotClassName: 'bg-chart-2' },
  { key: 'doctorProfit', name: 'أرباح الأطباء', dotClassName: 'bg-chart-3' },
] as const;

const DESCRIBED = [
  ...FINANCIAL_SERIES,
  { key: 'expectedIncome', name: 'مقبوض متوقّع' },
  { key: 'expectedExpenses', name: 'مدفوع متوقّع' },
] as const;

const [ROOM_ABOVE, ROOM_BELOW] = [8, 32];
const AXIS_GAP = 12;
/**
 * Text isn't measured here; these average widths estimate how much room it takes.
 */
const DIGIT_WIDTH = 7;
const LETTER_WIDTH = 5.5;
const LABEL_GAP = 6;
const LABEL_BOX = 40;
/**
 * The share of a period's width that its bars fill; the rest is the gap to the next period.
 */
const BAR_SHARE = 0.68;
const NARROW_BAR = 8;
const EXPECTED_OPACITY = 0.35;
const NOW_SIZE = 22;
/** Amounts from this one on are shortened, as in "250 ألف". */
const LONG_AMOUNT = 10_000;

/** The path of a bar with rounded corners, from the zero line up or down. */
const barPath = (x: number, zero: number, end: number, width: number) => {
  // The sign makes one formula serve both directions: with zero at 200, a bar up to 100 turns its
  // corner at 103, and one down to 260 turns at 257. A bar shorter than the radius gets a smaller
  // radius, so the curve doesn't cross the zero line.
  const round = Math.min(width < NARROW_BAR ? 2 : 3, Math.abs(end - zero)) * Math.sign(zero - end);
  const corner = Math.abs(round);
  return `M${x} ${zero}V${end + round}q0 ${-round} ${corner} ${-round}h${width - 2 * corner}q${corner} 0 ${corner} ${round}V${zero}z`;
};

/** The bars of one period: income above the zero line, expenses below it, and the doctors' profit beside them. */
const barsOf = ({ income, expenses, doctorProfit, expectedIncome = 0, expectedExpenses = 0 }: FinancialPoint) => [
  { key: 'expectedIncome', amount: expectedIncome && income + expectedIncome, color: 0, place: 0, isExpected: true },
  { key: 'income', amount: income, color: 0, place: 0 },
  {
    key: 'expectedExpenses',
    amount: expectedExpenses && -(expenses + expectedExpenses),
    color: 1,
    place: 0,
    isExpected: true,
  },
  { key: 'expenses', amount: -expenses, color: 1, place: 0 },
  { key: 'doctorProfit', amount: doctorProfit ?? 0, color: 2, place: 1 },
];

/** A chart of the clinic's income and expenses in one currency, by period, from right to left. */
export function FinancialGraph({ data, width, height, currency, now, namedEvery = 1 }: Props) {
  const { locale, amountFormatter } = useLocale();
  const colorOf = useChartColors();
  const [lineColor, zeroColor] = useCSSVariable(['--color-outline-200', '--color-outline-400']).map(String);
  // Must stay below the hooks, which have to run on every render.
  if (data.length === 0) return null;

  // An expected bar spans the paid and the expected amount and comes before the paid bar, which
  // then covers its lower part: 10 paid and 90 expected give a faint bar of 100 under a solid one
  // of 10.
  const bars = data.map(barsOf);
  const amounts = bars.flat().map(({ amount }) => amount);
  // Zero is always within the range, so the zero line stays on the chart even if all amounts have
  // the same sign.
  const [lowest, highest] = [Math.min(0, ...amounts), Math.max(0, ...amounts)];
  const bottom = height - ROOM_BELOW;
  // Without the 1, a chart of nothing but zeros would divide by zero. For height 280 and amounts
  // from 0 to 100, `bottom` is 248 and a unit is 2.4 pixels, so 100 lies at 8.
  const unit = (bottom - ROOM_ABOVE) / (highest - lowest || 1);
  const yOf = (amount: number) => bottom - (amount - lowest) * unit;

  // Labels show sizes without a sign, so expenses below the line read as positive amounts.
  const ticks = ticksBetween(lowest, highest).map((amount) => {
    const size = Math.abs(amount);
    const text =
      size < LONG_AMOUNT ? amountFormatter.format(size) : formatTick(size, (value) => amountFormatter.format(value));
    return { amount, text };
  });
  // A tick text may have several lines; the longest single line counts.
  const longestTick = Math.max(0, ...ticks.flatMap(({ text }) => text.split('\n')).map((line) => line.length));
  // The right edge of the plot, left of the tick labels.
  const first = width - longestTick * DIGIT_WIDTH - AXIS_GAP;
  const step = first / data.length;
  // Index 0 is the rightmost period.
  const centerOf = (index: number) => first - (index + 0.5) * step;

  // One period with a doctors' profit, even of zero, makes room for a second bar in all periods,
  // so the widths stay equal.
  const places = data.some(({ doctorProfit }) => doctorProfit !== undefined) ? 2 : 1;
  const barWidth = (step * BAR_SHARE) / places;

  const nameRoom = Math.max(...data.map(({ x }) => String(x).length)) * LETTER_WIDTH + LABEL_GAP;
  // Names of two characters need 2 * 5.5 + 6 = 17 pixels. If a period is 10 wide, at least every
  // second name must go, and with `namedEvery` 7 every seventh stays.
  const every = nameRoom <= step ? 1 : Math.max(namedEvery, Math.ceil(nameRoom / step));
  const current = data.findIndex(({ x }) => x === now);
  // The current period is always named, and names that would touch its disc give way: with 17
  // pixels per name, those closer than (17 + 22) / 2 = 19.5.
  const isNamed = (index: number) =>
    index === current ||
    (index % every === 0 && (current === -1 || Math.abs(index - current) * step >= (nameRoom + NOW_SIZE) / 2));

  const described = data
    .map((point) => {
      // Leaves out amounts that are zero or absent; a period with none left is dropped from the
      // description.
      const parts = DESCRIBED.filter(({ key }) => point[key]);
      const told = parts.map(({ key, name }) => `${name} ${amountFormatter.format(point[key] ?? 0)}`);
      return told.length > 0 && `${point.x}: ${told.join('، ')}`;
    })
    .filter(Boolean)
    .join('؛ ');
  return (
    <View
      role="img"
      aria-label={`${currencyLongName(currency, locale, 'old')}. ${described}`}
      style={{ width, height, direction: 'ltr' }}
    >
      <Svg width={width} height={height}>
        {ticks.map(({ amount }) => (
          <Line key={amount} x1={0} x2={first} y1={yOf(amount)} y2={yOf(amount)} stroke={lineColor} />
        ))}
        {bars.flatMap((ofPeriod, index) =>
          ofPeriod.map(
            ({ key, amount, color, place, isExpected }) =>
              amount !== 0 && (
                <Path
                  key={`${data[index]?.x} ${key}`}
                  d={barPath(centerOf(index) + (places / 2 - 1 - place) * barWidth, yOf(0), yOf(amount), barWidth)}
                  fill={colorOf(color)}
                  fillOpacity={isExpected ? EXPECTED_OPACITY : 1}
                />
              ),
          ),
        )}
        <Line x1={0} x2={first} y1={yOf(0)} y2={yOf(0)} stroke={zeroColor} />
      </Svg>
      {ticks.map(({ amount, text }) => (
        <RevenueLabel key={amount} x={width - LABEL_BOX} y={yOf(amount)} text={text} />
      ))}
      {current !== -1 && (
        <View
          className="absolute rounded-full bg-primary-600"
          style={{
            width: NOW_SIZE,
            height: NOW_SIZE,
            left: centerOf(current) - NOW_SIZE / 2,
            top: height - NOW_SIZE,
          }}
        />
      )}
      {data.map(
        ({ x }, index) =>
          isNamed(index) && (
            <ForeignLabel
              key={x}
              x={centerOf(index)}
              y={height - NOW_SIZE / 2}
              text={String(x)}
              isOnDisc={index === current}
            />
          ),
      )}
    </View>
  );
}

import { currencyLongName } from '@quorvelane/domain/currencyNames';
import { View } from 'react-native';
import { G, Line, Path, Svg } from 'react-native-svg';
import { useCSSVariable } from 'uniwind';
import { useChartColors } from '../../../components/charts/useChartColors';
import { useLocale } from '../../../library/locale/LocaleProvider';
import { formatTick, ticksUpTo } from './axisTicks';
import { ForeignLabel } from './ForeignLabel';

export type FinancialPoint = { x: string | number; income: number; expenses: number; doctorProfit: number };

type Props = { data: readonly FinancialPoint[]; width: number; height: number; currency: string };

/** In the order of the chart's colours. */
export const FINANCIAL_SERIES = [
  { key: 'income', name: 'الإيرادات', dotClassName: 'bg-chart-1' },
  { key: 'expenses', name: 'المصاريف', dotClassName: 'bg-chart-2' },
  { key: 'doctorProfit', name: 'أرباح الأطباء', dotClassName: 'bg-chart-3' },
] as const;

const MARGIN = { left: 100, right: 20, top: 30, bottom: 40 };
const [ROOM_BESIDE, ROOM_ABOVE] = [30, 20];
const AXIS_FROM_EDGE = 50;
const LETTER_WIDTH = 5.5;
const [BAR_DISTANCE, BAR_SHARE, ROUNDING] = [15, 0.8, 2];

/** From the line of zero up, or down where something was lost. */
const barPath = (x: number, zero: number, end: number, width: number) => {
  const round = Math.min(ROUNDING, Math.abs(end - zero)) * Math.sign(zero - end);
  const corner = Math.abs(round);
  return `M${x} ${zero}V${end + round}q0 ${-round} ${corner} ${-round}h${width - 2 * corner}q${corner} 0 ${corner} ${round}V${zero}z`;
};

/** What the clinic took in, what it spent and what its doctors earned, period by period from the right. */
export function FinancialGraph({ data, width, height, currency }: Props) {
  const { locale, numberFormatter } = useLocale();
  const colorOf = useChartColors();
  const [lineColor, zeroColor] = useCSSVariable(['--color-outline-200', '--color-outline-400']).map(String);
  if (data.length === 0) return null;

  const amounts = data.flatMap((point) => FINANCIAL_SERIES.map(({ key }) => point[key]));
  const [lowest, highest] = [Math.min(0, ...amounts), Math.max(0, ...amounts)];
  const bottom = height - MARGIN.bottom;
  const unit = (bottom - MARGIN.top - ROOM_ABOVE) / (highest - lowest || 1);
  const yOf = (amount: number) => bottom - (amount - lowest) * unit;

  const first = width - MARGIN.right - ROOM_BESIDE;
  const room = first - MARGIN.left - ROOM_BESIDE;
  const step = data.length > 1 ? room / (data.length - 1) : room;
  const xOf = (index: number) => first - (data.length > 1 ? index * step : room / 2);
  // Many periods stand closer together, and not each of them has room for its name.
  const distance = Math.min(BAR_DISTANCE, step / (FINANCIAL_SERIES.length + 1));
  const longest = Math.max(...data.map(({ x }) => String(x).length));
  const labelEvery = Math.ceil((longest * LETTER_WIDTH) / step);

  const described = data
    .map(
      (point) =>
        `${point.x}: ${FINANCIAL_SERIES.map(({ key, name }) => `${name} ${numberFormatter.format(point[key])}`).join('، ')}`,
    )
    .join('؛ ');
  const name = currencyLongName(currency, locale, 'old');
  return (
    <View role="img" aria-label={`${name}. ${described}`} style={{ width, height, direction: 'ltr' }}>
      <Svg width={width} height={height}>
        {[0, ...ticksUpTo(highest)].map((tick) => (
          <Line
            key={tick}
            x1={MARGIN.left}
            x2={width - MARGIN.right}
            y1={yOf(tick)}
            y2={yOf(tick)}
            stroke={tick === 0 ? zeroColor : lineColor}
          />
        ))}
        {data.map((point, index) => (
          <G key={point.x}>
            {FINANCIAL_SERIES.map(({ key }, place) => (
              <Path
                key={key}
                // Also the bars of one period are read from the right.
                d={barPath(xOf(index) + (0.5 - place) * distance, yOf(0), yOf(point[key]), distance * BAR_SHARE)}
                fill={colorOf(place)}
              />
            ))}
          </G>
        ))}
      </Svg>
      <ForeignLabel x={AXIS_FROM_EDGE} y={ROUNDING + 14} text={name} />
      {[0, ...ticksUpTo(highest)].map((tick) => (
        <ForeignLabel key={tick} x={AXIS_FROM_EDGE} y={yOf(tick)} text={formatTick(tick, numberFormatter.format)} />
      ))}
      {data.map(
        ({ x }, index) =>
          index % labelEvery === 0 && <ForeignLabel key={x} x={xOf(index)} y={bottom + 20} text={String(x)} />,
      )}
    </View>
  );
}

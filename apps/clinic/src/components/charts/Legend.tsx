import { useValue } from '@legendapp/state/react';
import { memo, type ReactNode, useState } from 'react';
import { ScrollView, View } from 'react-native';
import { useLocale } from '#/library/locale/LocaleProvider';
import { densityScalar$, textScalar$ } from '#/library/theme/scaling';
import { lineHeightOf } from '#/library/theme/textExtent';
import { mergeClasses } from '#/utils/mergeClasses';
import { Icon, type IconComponent } from '../Icon';
import { useDrawnCount } from '../lists/useDrawnCount';
import { InlineAction } from '../summary/InlineAction';
import { Text } from '../Text';
import { useIsTouch } from '../viewport';
import type { ChartItem } from './DonutChart';
import { PartRow } from './PartRow';

export type LegendItem = ChartItem & {
  /** Takes the place of the dot, in the item's colour. */
  icon?: IconComponent;
  /** The amount, at the end of the row. */
  endText: ReactNode;
};

type Props = { data: readonly LegendItem[]; showPercentages?: boolean; className?: string };

const MOST_IN_SIGHT = 10;
/** Half a row at the end shows that more follow. */
const IN_SIGHT_OF_MORE = 9.5;

/**
 * The parts of a ring chart, in its order, with their names, shares and amounts. Many rows scroll within the legend. On
 * touch screens, that would get in the way of scrolling the page: there, the first rows are shown until the user wants
 * all.
 */
export function Legend({ data, showPercentages = true, className }: Props) {
  const { numberFormatter, percentFormatter } = useLocale();
  const isTouch = useIsTouch();
  // The height of a `PartRow`: a line of text, its padding and the border.
  const rowHeight = lineHeightOf('sm', useValue(textScalar$)) + 12 * useValue(densityScalar$) + 1;
  const [isWhole, setIsWhole] = useState(false);
  const isShortened = isTouch && !isWhole && data.length > MOST_IN_SIGHT;
  const drawnCount = useDrawnCount(isShortened ? MOST_IN_SIGHT : data.length);
  const total = data.reduce((sum, { value }) => sum + value, 0);
  // With a total below 0, the shares would have the wrong sign.
  const hasShares = showPercentages && total > 0;
  const shareOf = (value: number) =>
    // `|| 0` turns -0 into 0: a tiny loss would be "-0 %".
    hasShares ? `(${percentFormatter.format(Math.round((value / total) * 100) / 100 || 0)})` : '';
  return (
    <ScrollView
      nestedScrollEnabled
      className={mergeClasses('w-full grow-0', className)}
      style={!isTouch && data.length > MOST_IN_SIGHT && { maxHeight: IN_SIGHT_OF_MORE * rowHeight }}
    >
      {data.slice(0, drawnCount).map((item, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: two items may share their name
        <Row key={index} item={item} share={shareOf(item.value)} isFirst={index === 0} />
      ))}
      {isShortened && (
        <InlineAction
          onPress={() => setIsWhole(true)}
        >{`عرض الكل (${numberFormatter.format(data.length)})`}</InlineAction>
      )}
    </ScrollView>
  );
}

type RowProps = { item: LegendItem; share: string; isFirst: boolean };

const Row = memo(({ item: { endText, ...item }, share, isFirst }: RowProps) => (
  <PartRow isFirst={isFirst} endText={endText}>
    <Mark {...item} />
    <View className="shrink flex-row gap-1">
      <Text numberOfLines={1} className="shrink text-sm">
        {item.name}
      </Text>
      <Text className="shrink-0 text-sm text-typography-500">{share}</Text>
    </View>
  </PartRow>
));

function Mark({ icon, value, color }: Omit<LegendItem, 'endText'>) {
  if (icon) return <Icon as={icon} color={color} className="size-3.5 shrink-0" />;
  // Values below 0 are not in the ring, and so have no colour.
  if (value < 0) return <View className="size-3.5 shrink-0 rounded-full border-2 border-typography-500" />;
  return <View className="size-3.5 shrink-0 rounded-full" style={{ backgroundColor: color }} />;
}

import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { type NativeScrollEvent, type NativeSyntheticEvent, ScrollView, View } from 'react-native';
import { ShortList } from '#/components/lists/ShortList';
import { useDrawnCount } from '#/components/lists/useDrawnCount';
import { Text } from '#/components/Text';

const SCREENFUL = 12;
/** So many pixels of the last past row stay in sight, to show that there is more above. */
const PEEK = 10;
/** A list that is scrolled by fewer pixels still counts as standing at now. */
const CLOSE_BY = 4;

type Props<Row> = {
  over: readonly Row[];
  next: readonly Row[];
  drawVisit: (visit: Row) => ReactNode;
  /** The line between `over` and `next`. */
  now: ReactNode;
  /** Stands between that line and `next`. */
  children: ReactNode;
  noneLeftText: string;
  testID?: string;
};

/** The appointments of a day, scrolled to now: past ones lie above. It follows the time until somebody scrolls. */
export function DayList<Row>({ over, next, drawVisit, now, children, noneLeftText, testID }: Props<Row>) {
  const list = useRef<ScrollView>(null);
  const line = useRef<View>(null);
  const isAtNow = useRef(true);
  const drawnNext = useDrawnCount(next.length);
  const drawnOver = useDrawnCount(over.length, Math.max(1, SCREENFUL - next.length));
  const offsetOfNow = () => ((line.current as unknown as HTMLElement | null)?.offsetTop ?? 0) - PEEK;
  const settle = () => {
    if (isAtNow.current) list.current?.scrollTo({ y: offsetOfNow(), animated: false });
  };
  // Runs before the paint, so that rows which are added above don't push the others away visibly.
  useLayoutEffect(settle);
  const follow = ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
    const { contentOffset, contentSize, layoutMeasurement } = nativeEvent;
    const furthest = contentSize.height - layoutMeasurement.height;
    isAtNow.current = Math.abs(contentOffset.y - Math.max(0, Math.min(offsetOfNow(), furthest))) < CLOSE_BY;
  };
  return (
    <ScrollView
      ref={list}
      onLayout={settle}
      onScroll={follow}
      scrollEventThrottle={16}
      className="max-h-[500px] shrink lg:max-h-none"
      contentContainerClassName="gap-1 pb-2"
      testID={testID}
    >
      <ShortList className="gap-1">{over.slice(over.length - drawnOver).map((row) => drawVisit(row))}</ShortList>
      {over.length > 0 && <View ref={line}>{now}</View>}
      {children}
      <ShortList className="gap-1">{next.slice(0, drawnNext).map((row) => drawVisit(row))}</ShortList>
      {next.length === 0 && <Text className="py-3 text-center text-sm text-typography-500">{noneLeftText}</Text>}
    </ScrollView>
  );
}

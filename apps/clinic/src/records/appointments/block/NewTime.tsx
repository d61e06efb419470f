import { useValue } from '@legendapp/state/react';
import { useState } from 'react';
import { View } from 'react-native';
import { clockRangeTextOf, clockTextOf, rangeTextOf } from '#/components/calendar/clockTexts';
import type { DayTimeRange } from '#/components/calendar/dayTime';
import { PlainText } from '#/components/plain/PlainText';
import { useLocale } from '#/library/locale/LocaleProvider';
import { lineHeightOf, widthOfWords } from '#/library/theme/textExtent';
import { blockScale$ } from './blockScale';

/** The borders, and at the sides the padding. */
const EDGES = { width: 10, height: 2 };

/**
 * A time that is selected in the calendar, for an item that doesn't exist yet. In a phone's narrow days it says as much
 * of the time as has room: it would otherwise write over the visits beside it.
 */
export function NewTime({ timeSpan }: { timeSpan: DayTimeRange }) {
  const { clockFormatter } = useLocale();
  const { text: scale } = useValue(blockScale$);
  const [room, setRoom] = useState({ width: 0, height: 0 });
  const texts = [
    rangeTextOf(timeSpan, clockFormatter),
    clockRangeTextOf(timeSpan, clockFormatter),
    clockTextOf(timeSpan.start, clockFormatter),
  ];
  const text =
    lineHeightOf('xs', scale) + EDGES.height <= room.height &&
    texts.find((words) => widthOfWords(words, 'xs', scale) + EDGES.width <= room.width);
  return (
    <View
      onLayout={({ nativeEvent }) => setRoom(nativeEvent.layout)}
      className="flex-1 overflow-hidden rounded-sm border border-primary-300 bg-primary-100 px-1"
    >
      {text && <PlainText className="font-num text-primary-800 text-xs">{text}</PlainText>}
    </View>
  );
}

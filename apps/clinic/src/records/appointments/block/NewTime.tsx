import { useValue } from '@legendapp/state/react';
import { useState } from 'react';
import { View } from 'react-native';
import { clockRangeTextOf, clockTextOf, rangeTextOf } from '#/components/calendar/clockTexts';
import type { DayTimeRange } from '#/components/calendar/dayTime';
import { PlainText } from '#/components/plain/PlainText';
import { useIsTouch } from '#/components/viewport';
import { useLocale } from '#/library/locale/LocaleProvider';
import { lineHeightOf, widthOfWords } from '#/library/theme/textExtent';
import { blockScale$ } from './blockScale';

const BORDERS = 2;
/** With a mouse, buttons that hide days may lie over the sides. */
const SIDES = { touch: { look: 'px-1', width: 8 }, mouse: { look: 'px-2.5', width: 20 } };

/**
 * A time that is selected in the calendar, for an item that doesn't exist yet. In a phone's narrow days it says as much
 * of the time as has room: it would otherwise write over the visits beside it.
 */
export function NewTime({ timeSpan }: { timeSpan: DayTimeRange }) {
  const { clockFormatter } = useLocale();
  const { text: scale } = useValue(blockScale$);
  const sides = SIDES[useIsTouch() ? 'touch' : 'mouse'];
  const [room, setRoom] = useState({ width: 0, height: 0 });
  const texts = [
    rangeTextOf(timeSpan, clockFormatter),
    clockRangeTextOf(timeSpan, clockFormatter),
    clockTextOf(timeSpan.start, clockFormatter),
  ];
  const text =
    lineHeightOf('xs', scale) + BORDERS <= room.height &&
    texts.find((words) => widthOfWords(words, 'xs', scale) + sides.width + BORDERS <= room.width);
  return (
    <View
      onLayout={({ nativeEvent }) => setRoom(nativeEvent.layout)}
      className={`flex-1 overflow-hidden rounded-sm border border-primary-300 bg-primary-100 ${sides.look}`}
    >
      {text && <PlainText className="font-num text-primary-800 text-xs">{text}</PlainText>}
    </View>
  );
}

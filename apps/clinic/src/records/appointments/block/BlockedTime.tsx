/*
 * Paints stripes over the whole block and lays the words of a blocked time on top, within the part
 * that is free. `room` decides how much is said: whether there is a name, its lines, its icon and
 * a second line. The texts are then made from `meta`, after a reason that would be cut has been
 * taken out.
 */
import { View } from 'react-native';
import { dayPercent } from '#/components/calendar/cells';
import type { FreePart } from '#/components/calendar/weekView.types';
import { DiagonalStripes } from '#/components/DiagonalStripes';
import { PlainText } from '#/components/plain/PlainText';
import { PlainView } from '#/components/plain/PlainView';
import { useGetAccessibleColors } from '#/components/useGetAccessibleColors';
import type { BlockRoom } from './blockRoom';
import { blockTextsOf, shortTextOf } from './blockTexts';
import type { BlockedItemMeta } from './calendarItem';
import { EventTypeIcon } from './EventTypeIcon';

/** Around the words and within their ground: together as much as `blockRoom` keeps free. */
const EDGES: Readonly<Record<BlockRoom['edges'], { around: string; within: string }>> = {
  usual: { around: 'px-1', within: 'px-1.5' },
  narrow: { around: 'px-0.5', within: 'px-0.5' },
  tight: { around: 'px-0', within: 'px-0.5' },
};

/**
 * The free part is given in shares of the block. Left out, it is the whole block: offset 0 and
 * size 1 in both directions.
 */
type Props = { meta: BlockedItemMeta; room: BlockRoom } & Partial<FreePart>;

/** An absence, or a closure of the clinic, in the background of a day's column. Its words stand where no visit does. */
export function BlockedTime({
  meta: wholeMeta,
  room,
  freeTop = 0,
  freeHeight = 1,
  freeStart = 0,
  freeWidth = 1,
}: Props) {
  // The reason goes only if a name remains to be shown; without one it stays, even if cut. The
  // change is made on a copy, as `meta` belongs to the caller.
  const { edges, isHigh, name, lines, hasSigns, below, isDetailCut } = room;
  // Of a reason after the doctor's name, often a single letter would be left.
  const meta = isDetailCut && wholeMeta.assignee_name ? { ...wholeMeta, reason: null } : wholeMeta;
  // Per side the two add up to 2.5, 1 or 0.5 spacing steps. A change here needs the same change in
  // what `blockRoom` reckons with.
  const { around, within } = EDGES[edges];
  const { background, removeBackground, text, textSub } = useGetAccessibleColors()(null);
  const texts = blockTextsOf(meta);
  // A second line needs both the room and a detail. If either is missing, the first line carries
  // the short text instead of the name alone.
  const isBelow = below.length > 0 && texts.detail;
  return (
    <PlainView aria-hidden className="flex-1 rounded-sm native:overflow-hidden">
      <DiagonalStripes base={background} accent={removeBackground} />
      <View
        className={`absolute items-start ${around} ${isHigh ? 'py-1.5' : 'justify-center'}`}
        style={{
          top: dayPercent(freeTop, 1),
          height: dayPercent(freeHeight, 1),
          start: dayPercent(freeStart, 1),
          width: dayPercent(freeWidth, 1),
        }}
      >
        {name && (
          <PlainView className={`max-w-full flex-row items-center gap-1 rounded-xl bg-background-0 ${within}`}>
            {hasSigns && <EventTypeIcon type={meta.type} color={textSub} />}
            <PlainText isSensitive lines={lines} className="font-medium text-xs" style={{ color: text }}>
              {isBelow ? texts.name : shortTextOf(meta)}
            </PlainText>
          </PlainView>
        )}
        {isBelow && (
          <PlainText isSensitive lines={1} className={`font-sans text-xs ${within}`} style={{ color: textSub }}>
            {texts.detail}
          </PlainText>
        )}
      </View>
    </PlainView>
  );
}

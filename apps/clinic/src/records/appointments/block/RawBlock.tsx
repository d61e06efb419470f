import { useValue } from '@legendapp/state/react';
import { type ComponentType, memo } from 'react';
import { absoluteMinute } from '#/components/calendar/dayTime';
import type { ConcreteTimeProps } from '#/components/calendar/weekView.types';
import { PlainView } from '#/components/plain/PlainView';
import { BlockedTime } from './BlockedTime';
import { roomOfBlock } from './blockRoom';
import { blockScale$ } from './blockScale';
import type { CalendarItemMeta, TaskToggleProps } from './calendarItem';
import { NewTime } from './NewTime';
import { NewTimeTag } from './NewTimeTag';
import { PlacedItem } from './PlacedItem';
import { useBlockContent } from './useBlockContent';
import { FLASHED, useIsFlashed } from './useIsFlashed';

type Props = ConcreteTimeProps<CalendarItemMeta> & { TaskToggle?: ComponentType<TaskToggleProps> };

/**
 * A timed item: one of the calendar among the hours of its day. (`RawBlockBase` is not its base, but draws items outside
 * the hours.) Hundreds stand there at once, so what it consists of are plain
 * boxes and lines.
 */
export const RawBlock = memo((props: Props) => {
  const { timeSpan, columnIndex, drawnHeight, drawnWidth, numOfOverlappingBlocks, isCovered, isPreview, TaskToggle } =
    props;
  const { start, end, meta } = timeSpan;
  const isFlashed = useIsFlashed(meta);
  const content = useBlockContent(meta);
  const scale = useValue(blockScale$);
  if (!meta) return <NewTime timeSpan={timeSpan} />;
  const minutes = absoluteMinute(end) - absoluteMinute(start);
  const size = { minutes, drawnHeight, drawnWidth, hasNeighbours: numOfOverlappingBlocks > 1, isCovered };
  const ownRoom = roomOfBlock(content, size, scale);
  const needsTag = isPreview && ownRoom.time !== 'range';
  const room = needsTag ? { ...ownRoom, time: null, corner: null } : ownRoom;
  const item =
    meta.type === 'member-blocked' ? (
      <BlockedTime meta={meta} room={room} />
    ) : (
      <PlacedItem timeSpan={timeSpan} meta={meta} room={room} TaskToggle={TaskToggle} />
    );
  return (
    <>
      {/* Nobody cuts off a preview, as its tag may reach over the days beside it. */}
      {needsTag ? <PlainView className="flex-1 overflow-hidden web:overflow-clip">{item}</PlainView> : item}
      {needsTag && <NewTimeTag timeSpan={timeSpan} columnIndex={columnIndex} {...{ drawnHeight, drawnWidth }} />}
      {isFlashed && <PlainView className={`absolute inset-px rounded-sm ${FLASHED}`} />}
    </>
  );
});

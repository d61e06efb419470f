import { useValue } from '@legendapp/state/react';
import { type ComponentType, memo } from 'react';
import type { ConcreteTimeProps } from '#/components/calendar/weekView.types';
import { PlainView } from '#/components/plain/PlainView';
import { BlockedTime } from './BlockedTime';
import { type BlockSize, roomOfBlock } from './blockRoom';
import { blockScale$ } from './blockScale';
import type { CalendarItemMeta, TaskToggleProps } from './calendarItem';
import { NewTime } from './NewTime';
import { NewTimeTag } from './NewTimeTag';
import { PlacedItem } from './PlacedItem';
import { useBlockContent } from './useBlockContent';
import { FLASHED, useIsFlashed } from './useIsFlashed';
import { useVisitState } from './useVisitState';
import { placedVisitStateOf } from './visitState';

type Props = ConcreteTimeProps<CalendarItemMeta> &
  Pick<BlockSize, 'nameSize'> & { TaskToggle?: ComponentType<TaskToggleProps> };

/**
 * A calendar item among the hours of its day. (`RawBlockBase` is not its base, but draws items outside the hours.)
 * Hundreds are shown at once, so this consists of the cheap `PlainView` and `PlainText`.
 */
export const RawBlock = memo((props: Props) => {
  const { timeSpan, columnIndex, drawnHeight, drawnWidth, numOfOverlappingBlocks, isCovered, isPreview } = props;
  const { freeTop, freeHeight, freeStart, freeWidth, nameSize, TaskToggle } = props;
  const { meta } = timeSpan;
  const isFlashed = useIsFlashed(meta);
  const state = useVisitState(meta, placedVisitStateOf);
  const content = useBlockContent(meta, state);
  const scale = useValue(blockScale$);
  if (!meta) return <NewTime timeSpan={timeSpan} />;
  const size = { drawnHeight, drawnWidth, hasNeighbours: numOfOverlappingBlocks > 1, isCovered, nameSize };
  const ownRoom = roomOfBlock(content, size, scale);
  const needsTag = isPreview && !ownRoom.below.some(({ time }) => time === 'range');
  // The tag covers the end of the block, where these would stand.
  const room = needsTag
    ? roomOfBlock({ ...content, hasTime: false, state: undefined, owner: undefined }, size, scale)
    : ownRoom;
  const item =
    meta.type === 'member-blocked' ? (
      <BlockedTime {...{ meta, room, freeTop, freeHeight, freeStart, freeWidth }} />
    ) : (
      <PlacedItem {...{ timeSpan, meta, state, room, TaskToggle }} owner={content.owner} number={content.number} />
    );
  return (
    <>
      {/* The calendar doesn't clip a preview, whose tag may reach over the days beside it. So the item is clipped here. */}
      {needsTag ? <PlainView className="flex-1 overflow-hidden web:overflow-clip">{item}</PlainView> : item}
      {needsTag && <NewTimeTag timeSpan={timeSpan} columnIndex={columnIndex} {...{ drawnHeight, drawnWidth }} />}
      {isFlashed && <PlainView className={`absolute inset-px rounded-sm ${FLASHED}`} />}
    </>
  );
});

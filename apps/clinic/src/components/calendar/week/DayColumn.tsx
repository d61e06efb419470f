import { memo } from 'react';
import { View } from 'react-native';
import { useDayAxis } from '../calendarContext';
import { dayPercent } from '../cells';
import type { Lane, PlacedBlock } from '../pageLayout';
import { BlockSlot } from './BlockSlot';
import { type BlockDrawing, steppedSize } from './blockDrawing';
import { freePartOf } from './freePart';

/** Groups a day's blocks by their lane. Those that lie under others come first. */
const groupByLane = (blocks: readonly PlacedBlock[]) => {
  const groups = new Map<string, { lane: Lane; blocks: PlacedBlock[] }>();
  for (const block of blocks) {
    const { lane, isBehind } = block;
    const key = `${isBehind ? 'behind ' : ''}${lane.index}/${lane.count}`;
    const found = groups.get(key);
    if (found) found.blocks.push(block);
    else groups.set(key, { lane, blocks: [block] });
  }
  return [...groups].map(([key, group]) => ({ key, ...group }));
};

/** The minute at which the first block begins that covers this one; undefined if none does, and for backdrops. */
const coveredFrom = ({ isBehind, isBackdrop, lane, from, to }: PlacedBlock, blocks: readonly PlacedBlock[]) => {
  const covers = (one: PlacedBlock) =>
    !one.isBehind &&
    one.from < to &&
    one.to > from &&
    one.lane.index * lane.count < (lane.index + 1) * one.lane.count &&
    lane.index * one.lane.count < (one.lane.index + 1) * lane.count;
  return isBehind && !isBackdrop ? blocks.find(covers)?.from : undefined;
};

/** Cuts a block to the shown hours, so that what began earlier says at their top what it is. */
const cutToHours = (block: PlacedBlock, { startMinute, endMinute }: NonNullable<BlockDrawing['visibleTimeRange']>) =>
  block.from < endMinute && block.to > startMinute
    ? { ...block, from: Math.max(block.from, startMinute), to: Math.min(block.to, endMinute) }
    : block;

type Props = { column: number; blocks: readonly PlacedBlock[]; drawing: BlockDrawing };

/** The blocks of a day. Each lane clips its overflow: a clip for each block would slow down every animation. */
export const DayColumn = memo(({ column, blocks: wholeBlocks, drawing }: Props) => {
  const { Block, label, steps, minHeight, minuteHeight, cellWidth, gutter, visibleTimeRange } = drawing;
  const blocks = visibleTimeRange ? wholeBlocks.map((block) => cutToHours(block, visibleTimeRange)) : wholeBlocks;
  const columnWidth = cellWidth - gutter;
  const day = useDayAxis().dateForColumn(column);
  return (
    <View className="absolute start-0 top-0 bottom-0" style={{ end: gutter }}>
      {groupByLane(blocks).map(({ key, lane, blocks: inLane }) => (
        <View
          key={key}
          // Lanes lie over each other: those below must get their presses.
          pointerEvents="box-none"
          className="absolute top-0 bottom-0 overflow-hidden web:overflow-clip"
          style={{ start: dayPercent(lane.index, lane.count), width: dayPercent(1, lane.count) }}
        >
          {inLane.map((block) => {
            const { span, from, to } = block;
            const cover = coveredFrom(block, blocks);
            const free = block.isBackdrop
              ? freePartOf(block, blocks, { minuteHeight, columnWidth, minHeight })
              : undefined;
            const { freeHeight = 1, freeWidth = 1 } = free ?? {};
            const height =
              cover === undefined
                ? Math.max(minHeight(span), (to - from) * minuteHeight * freeHeight)
                : (cover - from) * minuteHeight;
            return (
              <BlockSlot
                key={span.id}
                span={span}
                column={column}
                from={from}
                to={to}
                laneIndex={lane.index}
                laneCount={lane.count}
                minHeight={minHeight(span)}
                drawnHeight={steppedSize(height, steps?.heights)}
                drawnWidth={steppedSize((columnWidth / lane.count) * freeWidth, steps?.widths)}
                isCovered={cover !== undefined}
                {...free}
                label={label(span, day)}
                Block={Block}
              />
            );
          })}
        </View>
      ))}
    </View>
  );
});

import { useMemo } from 'react';
import { minuteOfClock } from '#/library/locale/timeOfDayTexts';
import { HeaderColumn } from '../cells/HeaderColumn';
import { GridInput } from '../interaction/GridInput';
import type { GridInputProps, GridListener } from '../interaction/gridInput.types';
import type { ShownRows } from './shownRows';
import { WholeDay } from './WholeDay';
import { useWeekViewProps } from './weekViewProps';

type Props = {
  rows: ShownRows;
  width: number;
  /** What is done to the pages. */
  hand: Pick<GridInputProps, 'listener' | 'scrollY'>;
};

/** A finger that sets out here turns and zooms the pages all the same; but there is nothing to hold or to press. */
const listenBeside = (listener: GridListener): GridListener => ({
  ...listener,
  isHandle: () => false,
  hold: () => false,
  pick: () => null,
  tap: () => {},
  menu: () => false,
  hover: () => 'default',
});

function Labels() {
  const { currentTime, page } = useWeekViewProps();
  const today = currentTime ? page.axis.columnForDate(currentTime) : -1;
  return (
    <HeaderColumn
      now={currentTime && today >= 0 ? minuteOfClock(currentTime) : undefined}
      isFirstDayToday={today === 0}
    />
  );
}

// One element for good: turning a page draws none of it anew.
const labels = <Labels />;

/** The time of day, beside the pages. */
export function Hours({ rows, width, hand }: Props) {
  const listener = useMemo(() => listenBeside(hand.listener), [hand.listener]);
  return (
    <GridInput
      listener={listener}
      scrollY={hand.scrollY}
      hasBlocks={false}
      className="overflow-hidden border-outline-300 border-e"
      style={{ width }}
    >
      <WholeDay rows={rows}>{labels}</WholeDay>
    </GridInput>
  );
}

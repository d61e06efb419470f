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
  /** The listener of the pages' own grid. */
  hand: Pick<GridInputProps, 'listener' | 'scrollY'>;
};

/** Swipes and pinches on the hours move the pages too; but nothing here can be pressed or dragged. */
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

// A constant element: React doesn't render it again when a page is turned.
const labels = <Labels />;

/** The hours beside the pages. */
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

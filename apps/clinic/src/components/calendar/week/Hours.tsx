import { useMemo } from 'react';
import { HeaderColumn } from '../cells/HeaderColumn';
import { GridInput } from '../interaction/GridInput';
import type { GridInputProps, GridListener } from '../interaction/gridInput.types';
import { CurrentTimeLabel } from './CurrentTimeLabel';
import type { ShownRows } from './shownRows';
import { WholeDay } from './WholeDay';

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

// One element for good: turning a page draws none of it anew.
const labels = (
  <>
    <HeaderColumn />
    <CurrentTimeLabel />
  </>
);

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

import type { LegendListRef } from '@legendapp/list/react-native';
import { type ReactNode, type RefObject, useCallback, useEffect, useMemo, useState } from 'react';
import { isSameContent } from '#/utils/isSameContent';
import { Moving } from '../moving/Moving';
import type { MovingNumber } from '../moving/movingNumber';

type Heading = {
  index: number;
  height: number;
  /** The scroll offset at which the next heading has taken this one's place. */
  goneAt: number;
};

type Options<Row> = {
  list: RefObject<LegendListRef | null>;
  rows: readonly Row[];
  isHeading: ((row: Row) => boolean) | undefined;
  /** The scroll offset at which the first row begins to be hidden. */
  before: number;
};

/** The heading of the uppermost visible rows, once it has scrolled out of sight itself. */
export const usePinnedHeading = <Row,>({ list, rows, isHeading, before }: Options<Row>) => {
  const headings = useMemo(
    () => (isHeading ? rows.flatMap((row, index) => (isHeading(row) ? [index] : [])) : []),
    [rows, isHeading],
  );
  const [shown, setShown] = useState<Heading>();
  const update = useCallback(() => {
    const state = list.current?.getState();
    if (!state) return;
    const hiddenAt = (index: number) => state.positionAtIndex(index) + before;
    const place = headings.findLastIndex((index) => hiddenAt(index) < state.scroll);
    const [index, next] = [headings[place], headings[place + 1]];
    const found =
      index === undefined
        ? undefined
        : {
            index,
            height: state.sizeAtIndex(index),
            goneAt: next === undefined ? Number.MAX_SAFE_INTEGER : hiddenAt(next),
          };
    setShown((current) => (isSameContent(current, found) ? current : found));
  }, [list, headings, before]);
  useEffect(update, [update]);
  const row = shown && rows[shown.index];
  return { update, heading: shown && row !== undefined ? { ...shown, row } : undefined };
};

type Props = Omit<Heading, 'index'> & { top: number; headerOffset: MovingNumber; children: ReactNode };

/** The copy of a heading above the list. Scrolling works through it, and the next heading pushes it away. */
export function PinnedHeading({ height, goneAt, top, headerOffset, children }: Props) {
  const motion = useCallback(
    (offset: number) => {
      'worklet';
      return { y: top + Math.min(0, goneAt - offset - height) };
    },
    [top, goneAt, height],
  );
  return (
    <Moving by={headerOffset} motion={motion} aria-hidden pointerEvents="box-none" className="absolute inset-x-0 top-0">
      {children}
    </Moving>
  );
}

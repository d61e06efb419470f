/** The direction of an arrow key on the screen. */
type Arrow = { right: number; down: number };

export const ARROWS: Record<string, Arrow> = {
  ArrowUp: { right: 0, down: -1 },
  ArrowDown: { right: 0, down: 1 },
  ArrowLeft: { right: -1, down: 0 },
  ArrowRight: { right: 1, down: 0 },
};

/** The column of a block, and its box in points. */
type Place = { column: number | undefined; left: number; top: number; width: number; height: number };

/** A day's weight among the distances below, which are in points: more than a day's height at any zoom. */
const DAY = 1_000_000;

/**
 * The block that an arrow key leads to. Up and down stay in the day. Sideways leads to a block beside this one, or else
 * to the next day that has any, at about the same time.
 */
export const nextBlock = <Block extends Place>(
  from: Block,
  blocks: readonly Block[],
  { right, down }: Arrow,
): Block | undefined => {
  const effort = (to: Block) => {
    const [across, along] = [to.left + to.width / 2 - from.left - from.width / 2, to.top - from.top];
    const ahead = across * right + along * down;
    const days = Math.abs(Number(to.column) - Number(from.column));
    const isBeside = to.top < from.top + from.height && from.top < to.top + to.height;
    if (ahead <= 1 || (days === 0 ? !down && !isBeside : down)) return Number.POSITIVE_INFINITY;
    return days === 0 ? ahead + Math.abs(across * down) / DAY : days * DAY + Math.abs(along);
  };
  const efforts = blocks.map(effort);
  const least = Math.min(...efforts);
  return least === Number.POSITIVE_INFINITY ? undefined : blocks[efforts.indexOf(least)];
};

import { blocksToSpans, combineContinuousBlocks, type GridCell } from '../cells';

/** Converts selected cells, which all lie in one fixed lane, into spans. None of them goes on over a night. */
export const spansOfCells = (cells: readonly GridCell[], minutePrecision: number) => {
  const columns = [...new Set(cells.map(({ column }) => column))];
  const blocks = columns.flatMap((column) => combineContinuousBlocks(cells.filter((cell) => cell.column === column)));
  const lane = cells[0]?.lane;
  return blocksToSpans(blocks, minutePrecision).map((span) => ({ ...span, lane }));
};

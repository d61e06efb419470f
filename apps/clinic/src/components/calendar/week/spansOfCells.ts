import { blocksToSpans, combineContinuousBlocks, type GridCell } from '../cells';

/** What is selected in several days goes on in none of the nights between them; all of it lies in one fixed lane. */
export const spansOfCells = (cells: readonly GridCell[], minutePrecision: number) => {
  const columns = [...new Set(cells.map(({ column }) => column))];
  const blocks = columns.flatMap((column) => combineContinuousBlocks(cells.filter((cell) => cell.column === column)));
  const lane = cells[0]?.lane;
  return blocksToSpans(blocks, minutePrecision).map((span) => ({ ...span, lane }));
};

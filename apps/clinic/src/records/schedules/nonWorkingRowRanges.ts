/** A run of rows; `to` no longer belongs to it. */
export type RowRange = { from: number; to: number };

/** Of a day's rows, those in which nobody works. */
export const nonWorkingRowRanges = (isWorkingByRow: readonly boolean[]): RowRange[] => {
  const ranges: RowRange[] = [];
  isWorkingByRow.forEach((isWorking, row) => {
    if (isWorking) return;
    const last = ranges.at(-1);
    if (last?.to === row) last.to++;
    else ranges.push({ from: row, to: row + 1 });
  });
  return ranges;
};

/**
 * Lays out measurements as an aligned text table on the console, one row for each line, with a
 * mark that tells whether the limit was kept and a ratio to plain SQLite.
 */
export type Line = {
  name: string;
  unit: string;
  value: number | undefined;
  limit?: number;
  /** What the same queries take in plain SQLite, in the same unit. */
  native?: number;
};

/**
 * Small values keep one decimal: 3.14 becomes "3.1 ms", but 42.4 becomes "42 ms".
 */
const show = (value: number | undefined, unit: string) =>
  value === undefined ? '' : `${value.toFixed(value < 10 ? 1 : 0)} ${unit}`;

export const printTable = (lines: readonly Line[]) => {
  // A value equal to its limit still passes. Without a native time, or with a zero, the ratio
  // stays blank; 12 against 4 gives "3.0x".
  const cells = lines.map(({ name, unit, value, limit, native }) => [
    limit === undefined || value === undefined ? ' ' : value <= limit ? '✓' : '✗',
    name,
    show(value, unit),
    show(limit, unit),
    show(native, unit),
    native && value ? `${(value / native).toFixed(1)}x` : '',
  ]);
  const table = [['', '', 'here', 'wanted', 'native SQLite', 'ratio'], ...cells];
  const widths = table[0]?.map((_, column) => Math.max(...table.map((row) => row[column]?.length ?? 0))) ?? [];
  console.log();
  for (const row of table) {
    const texts = row.map((cell, column) =>
      column < 2 ? cell.padEnd(widths[column] ?? 0) : cell.padStart(widths[column] ?? 0),
    );
    // Blank cells at the end are padded with spaces, which are cut off here.
    console.log(texts.join('  ').trimEnd());
  }
};

import type { StorageSlice } from '#/library/files/storage/buildStorageReport';

const FIXED_COLORS: Readonly<Record<string, string>> = {
  'cache:renditions': '#22d3ee',
  'db:sync': '#64748b',
  'db:search': '#84cc16',
  'db:free': '#cbd5e1',
  'db:overhead': '#94a3b8',
  'table:__other__': '#9ca3af',
  'offline:app_version': '#0ea5e9',
  'offline:runtime': '#38bdf8',
  'offline:other': '#7dd3fc',
  'offline:meta': '#bae6fd',
  'app:install': '#0369a1',
  'app:other': '#a8a29e',
};

/** The colours of slices by id. Those without a fixed colour get the next one of the chart's palette. */
export const colorSlices = (
  slices: readonly StorageSlice[],
  chartColor: (index: number) => string,
): ReadonlyMap<string, string> => {
  let taken = 0;
  return new Map(slices.map(({ id }) => [id, FIXED_COLORS[id] ?? chartColor(taken++)]));
};

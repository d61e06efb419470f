import type { ToothId } from '../toothIds';

/** The quadrants at the left and at the right of each arch, from the highest to the lowest. */
const ARCHES = ['12', '56', '87', '43'];

/** Which arch a tooth stands in, and where there: counted from the midline, negative at the left. */
const placeOf = (toothId: ToothId) => {
  const [quadrant = '', place] = toothId.slice(5);
  const arch = ARCHES.findIndex((quadrants) => quadrants.includes(quadrant));
  return { toothId, arch, at: ARCHES[arch]?.startsWith(quadrant) ? -Number(place) : Number(place) };
};

/**
 * Where a key leads from a tooth: sideways along its arch, up and down to the same place in the next one. Undefined for
 * other keys, and where the chart ends.
 */
export const toothBeside = (toothId: ToothId, key: string, drawn: readonly ToothId[]): ToothId | undefined => {
  const from = placeOf(toothId);
  const places = drawn.map(placeOf);
  const row = places.filter(({ arch }) => arch === from.arch).sort((one, other) => one.at - other.at);
  const column = places.filter(({ at }) => at === from.at).sort((one, other) => one.arch - other.arch);
  const beside = (line: typeof places, step: number) => line[line.findIndex((to) => to.toothId === toothId) + step];
  const goals: Record<string, (typeof places)[number] | undefined> = {
    ArrowLeft: beside(row, -1),
    ArrowRight: beside(row, 1),
    ArrowUp: beside(column, -1),
    ArrowDown: beside(column, 1),
    Home: row[0],
    End: row.at(-1),
  };
  return goals[key]?.toothId;
};

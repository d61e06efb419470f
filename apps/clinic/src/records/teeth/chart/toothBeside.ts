import type { ToothId } from '../toothIds';

/** The left and right quadrant of each arch, from top to bottom. */
const ARCHES = ['12', '56', '87', '43'];

/** A tooth's arch, and its place in it: counted from the midline, negative on the left. */
const placeOf = (toothId: ToothId) => {
  const [quadrant = '', place] = toothId.slice(5);
  const arch = ARCHES.findIndex((quadrants) => quadrants.includes(quadrant));
  return { toothId, arch, at: ARCHES[arch]?.startsWith(quadrant) ? -Number(place) : Number(place) };
};

/**
 * The tooth to which a key moves the focus: left and right along the arch, up and down to the same place in the next
 * arch. Undefined for other keys, and at the edge of the chart.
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

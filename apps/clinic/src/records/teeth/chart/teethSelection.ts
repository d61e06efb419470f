import type { ToothId } from '../toothIds';
import { summarizeToothIds } from '../toothNumbers';

/** How a form may hold teeth: a field that was never filled in holds none, or an empty text. */
export type TeethValue = readonly (ToothId | null | undefined)[] | ToothId | '' | null | undefined;

export const teethOf = (value: TeethValue): ToothId[] =>
  (typeof value === 'string' ? [value] : (value ?? [])).filter((tooth): tooth is ToothId => Boolean(tooth));

/** In the order in which they were chosen. */
export const toggleTooth = (teeth: readonly ToothId[], tooth: ToothId) =>
  teeth.includes(tooth) ? teeth.filter((other) => other !== tooth) : [...teeth, tooth];

export const areSameTeeth = (one: readonly ToothId[], other: readonly ToothId[]) =>
  one.length === other.length && one.every((tooth) => other.includes(tooth));

/** So many numbers stand side by side in a narrow field. The name of a whole set takes the room of all but one. */
const PLACES = 5;

/** What a field shows of its teeth on one line. */
export const fitTeeth = (teeth: readonly ToothId[]) => {
  const { labels, remaining } = summarizeToothIds(teeth);
  const places = labels.length > 0 ? 1 : PLACES;
  const shown = remaining.length > places ? remaining.slice(0, places - 1) : remaining;
  return { labels, shown, hiddenCount: remaining.length - shown.length };
};

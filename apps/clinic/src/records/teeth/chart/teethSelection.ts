import type { ToothId } from '../toothIds';
import { summarizeToothIds } from '../toothNumbers';

/** The teeth in a form's values. An empty field may have null, undefined or an empty text. */
export type TeethValue = readonly (ToothId | null | undefined)[] | ToothId | '' | null | undefined;

export const teethOf = (value: TeethValue): ToothId[] =>
  (typeof value === 'string' ? [value] : (value ?? [])).filter((tooth): tooth is ToothId => Boolean(tooth));

/** Adds or removes a tooth. The teeth stay in the order in which they were selected. */
export const toggleTooth = (teeth: readonly ToothId[], tooth: ToothId) =>
  teeth.includes(tooth) ? teeth.filter((other) => other !== tooth) : [...teeth, tooth];

export const areSameTeeth = (one: readonly ToothId[], other: readonly ToothId[]) =>
  one.length === other.length && one.every((tooth) => other.includes(tooth));

/** The number of teeth that fit into a narrow field. Beside the name of a complete set, only one fits. */
const PLACES = 5;

/** The names, teeth and count of further teeth that a field shows on its line. */
export const fitTeeth = (teeth: readonly ToothId[]) => {
  const { labels, remaining } = summarizeToothIds(teeth);
  const places = labels.length > 0 ? 1 : PLACES;
  const shown = remaining.length > places ? remaining.slice(0, places - 1) : remaining;
  return { labels, shown, hiddenCount: remaining.length - shown.length };
};

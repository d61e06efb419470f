import type { ToothId } from '../toothIds';

/** How a form may hold teeth: a field that was never filled in holds none, or an empty text. */
export type TeethValue = readonly (ToothId | null | undefined)[] | ToothId | '' | null | undefined;

export const teethOf = (value: TeethValue): ToothId[] =>
  (typeof value === 'string' ? [value] : (value ?? [])).filter((tooth): tooth is ToothId => Boolean(tooth));

/** In the order in which they were chosen. */
export const toggleTooth = (teeth: readonly ToothId[], tooth: ToothId) =>
  teeth.includes(tooth) ? teeth.filter((other) => other !== tooth) : [...teeth, tooth];

export const areSameTeeth = (one: readonly ToothId[], other: readonly ToothId[]) =>
  one.length === other.length && one.every((tooth) => other.includes(tooth));

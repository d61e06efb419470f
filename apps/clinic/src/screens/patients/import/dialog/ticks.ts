/**
 * The form's only field: an array that tells for each contact whether it is wanted. With a field for each contact, the
 * library would validate and compare thousands of them at every press.
 */
export const TICKS = 'ticks';

export type Ticks = readonly boolean[];

export const countTicks = (ticks: Ticks) => ticks.reduce((count, isTicked) => count + Number(isTicked), 0);

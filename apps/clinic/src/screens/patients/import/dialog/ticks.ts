/**
 * The form's one field: whether each contact is wanted, in the order of the contacts. A field of its own for each of
 * them would be judged and compared at every press, and an object with thousands of ids is slow to copy.
 */
export const TICKS = 'ticks';

export type Ticks = readonly boolean[];

export const countTicks = (ticks: Ticks) => ticks.reduce((count, isTicked) => count + Number(isTicked), 0);

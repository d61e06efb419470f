import type { PlainDate } from './plainDates';

/** How far away a day is, in the largest unit that it fills; null for the day itself. Past days are below zero. */
export const timeUntil = (day: PlainDate, today: PlainDate) => {
  const { years, months, days } = today.until(day, { largestUnit: 'years' });
  const units = { year: years, month: months, week: Math.trunc(days / 7), day: days };
  const [largest] = Object.entries(units).filter(([, value]) => value !== 0) as [keyof typeof units, number][];
  return largest ? { unit: largest[0], value: largest[1] } : null;
};

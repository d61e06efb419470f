import { DAY_MS } from '@quorvelane/domain/durations';

const WEDNESDAY = 3;

/** A day far from what the demonstration plans, on which its clinic is open. */
export const quietDay = new Date();
quietDay.setDate(quietDay.getDate() + 70);
while (quietDay.getDay() !== WEDNESDAY) quietDay.setDate(quietDay.getDate() + 1);

export const atHour = (hour: number) =>
  new Date(quietDay.getFullYear(), quietDay.getMonth(), quietDay.getDate(), hour).toISOString();

const since = new Date(Date.now() - 30 * DAY_MS).toISOString();
/** For rows that have been there for a month. */
export const times = { created_at: since, updated_at: since };

import { HOUR_MS, MINUTE_MS } from '@quorvelane/domain/durations';

type Visit = { starts_at: string | null; ends_at: string | null; status: string | null };

/** Where an appointment stands at a moment. */
type VisitStage = 'over' | 'waiting' | 'late' | 'coming';

/** A patient who is still marked as waiting this long after the end of the visit has left: the mark was forgotten. */
const LONGEST_WAIT_MS = 2 * HOUR_MS;
/** From when after the start a patient is late, and until when after the end a late one is still expected. */
const LATE_AFTER_MS = 5 * MINUTE_MS;
const EXPECTED_AFTER_END_MS = 30 * MINUTE_MS;

/** Whether the clinic records who has come. Where it doesn't, everybody would seem late, so nobody is called late. */
export const areArrivalsNoted = (visits: readonly { status?: string | null }[]) =>
  visits.some(({ status }) => status === 'checked_in' || status === 'completed' || status === 'no_show');

export const stageOf = ({ starts_at, ends_at, status }: Visit, now: Date, hasNotedArrivals: boolean): VisitStage => {
  const end = new Date(ends_at ?? starts_at ?? 0).getTime();
  if (status === 'checked_in') return now.getTime() < end + LONGEST_WAIT_MS ? 'waiting' : 'over';
  const isGivenUp = end + (hasNotedArrivals ? EXPECTED_AFTER_END_MS : 0) <= now.getTime();
  if ((status && status !== 'scheduled') || isGivenUp) return 'over';
  const isLate = new Date(starts_at ?? 0).getTime() + LATE_AFTER_MS <= now.getTime();
  return hasNotedArrivals && isLate ? 'late' : 'coming';
};

/** Splits a day's appointments into those that are over, patients who wait, and those who come next. */
export const orderFromNow = <Row extends Visit>(rows: readonly Row[], now: Date) => {
  const hasNotedArrivals = areArrivalsNoted(rows);
  const at = (...stages: VisitStage[]) => rows.filter((row) => stages.includes(stageOf(row, now, hasNotedArrivals)));
  return { over: at('over'), waiting: at('waiting'), next: at('late', 'coming') };
};

/*
 * Checks how a day's visits are grouped and what stage each has at a given moment.
 */
import { expect, it } from 'vitest';
import { areArrivalsNoted, orderFromNow, stageOf } from './visitStage';

const at = (time: string) => `2027-03-08T${time}:00.000Z`;
const visit = (id: string, start: string, end: string, status: string | null = null) => ({
  id,
  starts_at: at(start),
  ends_at: at(end),
  status,
});
/**
 * Writes each group as one string of ids and stages, so that a wrong group, stage or order shows
 * up in the comparison.
 */
const groupsAt = (visits: ReturnType<typeof visit>[], time: string) => {
  const now = new Date(at(time));
  const { over, waiting, next } = orderFromNow(visits, now);
  return [over, waiting, next].map((rows) =>
    rows.map((row) => `${row.id} ${stageOf(row, now, areArrivalsNoted(visits))}`).join(', '),
  );
};

it('separates visits that are over, patients who wait, and visits to come, some of them late', () => {
  // At 10:10, `unmarked` (end 09:40 plus 30 minutes) is just given up, while `awaited` is expected
  // until 10:15. `expected` would be late from 10:11. `forgotten` stopped waiting at 10:00, two
  // hours after its end.
  const visits = [
    visit('forgotten', '07:00', '08:00', 'checked_in'),
    visit('done', '09:00', '09:30', 'completed'),
    visit('unmarked', '09:00', '09:40'),
    visit('awaited', '09:30', '09:45'),
    visit('away', '09:30', '10:30', 'no_show'),
    visit('late', '10:00', '10:30', 'scheduled'),
    visit('delayed', '09:30', '10:00', 'checked_in'),
    visit('expected', '10:06', '10:30'),
    visit('next', '10:30', '11:00'),
    visit('early', '11:00', '11:30', 'checked_in'),
  ];
  expect(groupsAt(visits, '10:10')).toEqual([
    'forgotten over, done over, unmarked over, away over',
    'delayed waiting, early waiting',
    'awaited late, late late, expected coming, next coming',
  ]);
});

// Without any recorded arrival there is no grace after the end, and a visit that began ten minutes
// ago is still `coming`.
it('calls nobody late where arrivals are not recorded', () => {
  expect(groupsAt([visit('before', '09:00', '10:00'), visit('now', '10:00', '10:30')], '10:10')).toEqual([
    'before over',
    '',
    'now coming',
  ]);
});

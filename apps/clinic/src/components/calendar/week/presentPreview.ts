import type { MoveTarget, ResizeTarget } from '../cells';
import type { DayTime, DayTimeSpan } from '../dayTime';

const shift = (time: DayTime, from: DayTime, to: DayTime): DayTime => ({
  day: time.day + to.day - from.day,
  hours: time.hours + to.hours - from.hours,
  minutes: time.minutes + to.minutes - from.minutes,
});

/** What would be dropped, also if somebody else changed the item's length since it was picked up. */
export const presentPreview = (target: MoveTarget | ResizeTarget, spans: readonly DayTimeSpan[]): DayTimeSpan => {
  const present = spans.find(({ id }) => id === target.id);
  if (!present || present === target.span) return target.preview;
  const { start, end } = target.preview;
  if (!('edge' in target)) return { ...present, start, end: shift(start, present.start, present.end) };
  return target.edge === 'start' ? { ...present, start } : { ...present, end };
};

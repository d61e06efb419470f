import type { MoveTarget, ResizeTarget } from '../cells';
import { beginAt, type DayTimeSpan } from '../dayTime';

/** What would be dropped, also if somebody else changed the item's length since it was picked up. */
export const presentPreview = (target: MoveTarget | ResizeTarget, spans: readonly DayTimeSpan[]): DayTimeSpan => {
  const present = spans.find(({ id }) => id === target.id);
  if (!present || present === target.span) return target.preview;
  const { start, end } = target.preview;
  if (!('edge' in target)) return beginAt(present, start);
  return target.edge === 'start' ? { ...present, start } : { ...present, end };
};

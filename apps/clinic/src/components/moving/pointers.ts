/** A swipe's speed is measured over its last moment. */
const SPEED_MS = 100;

/** The position of a pointer at a time. */
export type Passage = { x: number; time: number };

/** The speed in points per second, to the right. */
export const speedOf = (passages: readonly Passage[], now: number) => {
  const recent = passages.filter(({ time }) => now - time < SPEED_MS);
  const [first, last] = [recent[0], recent.at(-1)];
  return first && last && last.time > first.time ? ((last.x - first.x) / (last.time - first.time)) * 1000 : 0;
};

/** A trackpad's wheel turns in small steps, a mouse's in large ones. */
export const isOfTrackpad = ({ deltaY }: WheelEvent) => Math.abs(deltaY) < 50;

/** The factor by which turning a wheel zooms in or out. */
export const scaleOfTurn = (event: WheelEvent) => Math.exp(-event.deltaY / (isOfTrackpad(event) ? 100 : 500));

/** After such a pause, a swipe on a trackpad is over, which doesn't report when the fingers are lifted. */
export const WHEEL_PAUSE_MS = 200;

/** The speed of a swipe is that of its last moment. */
const SPEED_MS = 100;

/** How far a pointer had come at a time. */
export type Passage = { x: number; time: number };

/** In points a second, to the right. */
export const speedOf = (passages: readonly Passage[], now: number) => {
  const recent = passages.filter(({ time }) => now - time < SPEED_MS);
  const [first, last] = [recent[0], recent.at(-1)];
  return first && last && last.time > first.time ? ((last.x - first.x) / (last.time - first.time)) * 1000 : 0;
};

/** A trackpad's wheel turns in small steps, a mouse's in large ones. */
export const isOfTrackpad = ({ deltaY }: WheelEvent) => Math.abs(deltaY) < 50;

/** How much larger a turn of a wheel makes things. */
export const scaleOfTurn = (event: WheelEvent) => Math.exp(-event.deltaY / (isOfTrackpad(event) ? 100 : 500));

/** A trackpad doesn't say when the fingers leave it. */
export const WHEEL_PAUSE_MS = 200;

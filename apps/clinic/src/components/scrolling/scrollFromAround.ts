/** The distance after which a finger's direction is clear. */
const DECIDES_AFTER = 8;
/** How long a list goes on scrolling after a swipe. */
const THROWN_MS = 250;

type Options = {
  area: HTMLElement;
  list: HTMLElement;
  /** The scroll position at which the list should stop, near the one that it would reach. */
  restAt: (top: number) => number;
};

/**
 * Lets a wheel or a finger scroll a list also from the header that overlaps it, which no browser does by itself;
 * returns a function that stops that. The header needs `touch-pan-x`, to leave vertical touches to this code.
 */
export const scrollFromAround = ({ area, list, restAt }: Options) => {
  let last: { x: number; y: number; time: number } | undefined;
  let isAlong: boolean | undefined;
  let speed = 0;

  const isAround = ({ target }: Event) => !list.contains(target as Node);
  const listeners = {
    wheel: (event: WheelEvent) => {
      if (isAround(event) && !event.ctrlKey) list.scrollBy({ top: event.deltaY });
    },
    touchstart: (event: TouchEvent) => {
      const [touch, ...others] = event.touches;
      isAlong = undefined;
      speed = 0;
      last =
        touch && others.length === 0 && isAround(event)
          ? { x: touch.clientX, y: touch.clientY, time: event.timeStamp }
          : undefined;
    },
    touchmove: (event: TouchEvent) => {
      const [touch] = event.touches;
      if (!last || !touch) return;
      const [across, along] = [last.x - touch.clientX, last.y - touch.clientY];
      if (isAlong === undefined && Math.hypot(across, along) < DECIDES_AFTER) return;
      isAlong ??= Math.abs(along) > Math.abs(across);
      if (!isAlong) return;
      list.scrollBy({ top: along });
      speed = along / Math.max(1, event.timeStamp - last.time);
      last = { x: touch.clientX, y: touch.clientY, time: event.timeStamp };
    },
    touchend: () => {
      if (last && isAlong) list.scrollTo({ top: restAt(list.scrollTop + speed * THROWN_MS), behavior: 'smooth' });
      last = undefined;
    },
  };
  const entries = Object.entries(listeners) as [string, EventListener][];
  for (const [event, listener] of entries) area.addEventListener(event, listener, { passive: true });
  return () => {
    for (const [event, listener] of entries) area.removeEventListener(event, listener);
  };
};

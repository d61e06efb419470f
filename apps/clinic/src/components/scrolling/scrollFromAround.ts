/** By then it is clear which way a finger goes. */
const DECIDES_AFTER = 8;
/** How long a list goes on when it was thrown. */
const THROWN_MS = 250;

type Options = {
  area: HTMLElement;
  list: HTMLElement;
  /** Where the list comes to rest when it would reach this place. */
  restAt: (top: number) => number;
};

/**
 * Lets a wheel or a finger also scroll a list from what lies over its top, which no browser does by itself; returns the
 * remover. What lies there must leave its vertical touches to us: `touch-pan-x`.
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

/** Without scroll events for this long, the element has stopped. */
const REST_MS = 100;

type Options = {
  /** `isPushed` is true while a finger scrolls the element, and while it goes on after a swipe. */
  onScroll: (isPushed: boolean) => void;
  /** Called when scrolling by a finger has stopped, for which not every browser has an event. */
  onRest: () => void;
};

/** Observes the scrolling of a DOM element; returns a function that stops that. */
export const followScrolling = (element: HTMLElement, { onScroll, onRest }: Options) => {
  let isHeld = false;
  let isPushed = false;
  let timer: ReturnType<typeof setTimeout>;
  const awaitRest = () => {
    clearTimeout(timer);
    if (!isPushed || isHeld) return;
    timer = setTimeout(() => {
      isPushed = false;
      onRest();
    }, REST_MS);
  };
  const scroll = () => {
    // The touch may have begun on a nearby element outside, as browsers adjust touches to buttons.
    isPushed ||= isHeld;
    onScroll(isPushed);
    awaitRest();
  };
  const fingers = {
    touchstart: ({ target }: TouchEvent) => {
      isHeld = true;
      isPushed ||= element.contains(target as Node);
      clearTimeout(timer);
    },
    touchend: ({ touches }: TouchEvent) => {
      isHeld = touches.length > 0;
      awaitRest();
    },
    touchcancel: () => {
      isHeld = false;
      awaitRest();
    },
  };
  const entries = Object.entries(fingers) as [string, EventListener][];
  element.addEventListener('scroll', scroll, { passive: true });
  for (const [event, listener] of entries) {
    document.addEventListener(event, listener, { passive: true, capture: true });
  }
  return () => {
    clearTimeout(timer);
    element.removeEventListener('scroll', scroll);
    for (const [event, listener] of entries) document.removeEventListener(event, listener, { capture: true });
  };
};

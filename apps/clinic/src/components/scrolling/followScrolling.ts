/** Between two steps of what still moves there is less. */
const REST_MS = 100;

type Options = {
  /** `isPushed` while a finger moves it, or has thrown it. */
  onScroll: (isPushed: boolean) => void;
  /** A finger moved it, and now it stands still: not every browser tells this itself. */
  onRest: () => void;
};

/** Follows an element of a browser's page that is scrolled; returns the remover. */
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
    // A finger beside a button may be taken for one on it, and scroll what lies beneath.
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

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
  const listeners = {
    scroll: () => {
      onScroll(isPushed);
      awaitRest();
    },
    touchstart: () => {
      isHeld = true;
      isPushed = true;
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
  const entries = Object.entries(listeners) as [string, EventListener][];
  for (const [event, listener] of entries) element.addEventListener(event, listener, { passive: true });
  return () => {
    clearTimeout(timer);
    for (const [event, listener] of entries) element.removeEventListener(event, listener);
  };
};

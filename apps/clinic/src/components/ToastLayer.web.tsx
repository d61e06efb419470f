import { type ReactNode, useEffect, useEffectEvent, useRef } from 'react';
import { createPortal } from 'react-dom';
import { useFocusMoves } from './layers/useFocusMoves';
import { TOAST_KEY } from './toast';

type Props = { children: (leave: () => void) => ReactNode };

/** Lies above open layers, too. These must neither close when a toast is pressed, nor take the focus back from it. */
export const ToastLayer = ({ children }: Props) => {
  const layer = useRef<HTMLDivElement>(null);
  const { before, take, giveBack } = useFocusMoves({});
  const isReached = () => layer.current?.contains(document.activeElement) && before.current !== null;
  const leave = () => {
    if (!isReached()) return;
    (document.activeElement as HTMLElement).blur();
    giveBack();
  };
  const press = useEffectEvent((event: KeyboardEvent) => {
    const latest = [...(layer.current?.querySelectorAll<HTMLElement>('[tabindex]') ?? [])].at(-1);
    if (isReached() && [TOAST_KEY, 'Tab', 'Escape'].includes(event.key)) leave();
    else if (event.key === TOAST_KEY && latest) take(latest);
    else return;
    event.preventDefault();
    event.stopImmediatePropagation();
  });
  useEffect(() => {
    const end = new AbortController();
    const { signal } = end;
    const isHere = (place: EventTarget | null) => layer.current?.contains(place as Node | null);
    layer.current?.addEventListener('pointerdown', (event) => event.stopPropagation(), { signal });
    // A press with the mouse doesn't move the focus.
    layer.current?.addEventListener('mousedown', (event) => event.preventDefault(), { signal });
    // Captured before it reaches the layers, which close with Escape.
    window.addEventListener('keydown', press, { capture: true, signal });
    // Stopped at the body: layers listen on the document, React below the body.
    document.body.addEventListener('focusin', (event) => isHere(event.target) && event.stopPropagation(), { signal });
    document.body.addEventListener('focusout', (event) => isHere(event.relatedTarget) && event.stopPropagation(), {
      signal,
    });
    return () => end.abort();
  }, []);
  return createPortal(
    // A live region stays in reach of screen readers while a layer hides the rest of the page from them.
    <div ref={layer} aria-live="polite" className="pointer-events-none fixed inset-0 z-[60]">
      {children(leave)}
    </div>,
    document.body,
  );
};

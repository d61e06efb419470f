import { type ReactNode, useCallback } from 'react';
import { createPortal } from 'react-dom';

/** Lies over open layers too, which must not take a press on it for a press beside themselves. */
export const ToastLayer = ({ children }: { children: ReactNode }) => {
  const keepLayersOpen = useCallback((element: HTMLElement | null) => {
    const stop = (event: Event) => event.stopPropagation();
    element?.addEventListener('pointerdown', stop);
    return () => element?.removeEventListener('pointerdown', stop);
  }, []);
  return createPortal(
    // A live region stays in reach of screen readers while a layer hides the rest of the page from them.
    <div ref={keepLayersOpen} aria-live="polite" className="pointer-events-none fixed inset-0 z-[60]">
      {children}
    </div>,
    document.body,
  );
};

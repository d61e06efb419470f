import { useEffect } from 'react';

/** How much of the page's bottom a phone's keyboard covers; 0 on a zoomed page, whose viewport is smaller anyway. */
export const coveredByKeyboard = () => {
  const seen = window.visualViewport;
  if (!seen || seen.scale > 1) return 0;
  return Math.max(0, Math.round(window.innerHeight - seen.height - seen.offsetTop));
};

/**
 * A phone's keyboard lies over a page without making it smaller. While a layer is open, `--keyboard` says how much of
 * the page's bottom is covered.
 */
export const useKeyboardRoom = (isOpen: boolean) =>
  useEffect(() => {
    const seen = window.visualViewport;
    if (!isOpen || !seen) return;
    const { style } = document.documentElement;
    const measure = () => {
      const room = `${coveredByKeyboard()}px`;
      // Without a change it isn't set: the browser would recalculate the styles of the whole page.
      if ((style.getPropertyValue('--keyboard') || '0px') === room) return;
      style.setProperty('--keyboard', room);
      // The browser has scrolled to the focused field before the layer got smaller.
      document.activeElement?.scrollIntoView({ block: 'nearest' });
    };
    measure();
    seen.addEventListener('resize', measure);
    seen.addEventListener('scroll', measure);
    return () => {
      seen.removeEventListener('resize', measure);
      seen.removeEventListener('scroll', measure);
    };
  }, [isOpen]);

import { useEffect, useRef } from 'react';

/**
 * Moves the keyboard's focus to the heading of the step that has come: the button that was pressed may be gone, and
 * screen readers would say nothing. Stands behind the step's content.
 */
export function StepHeadingFocus(_props: { title?: string }) {
  const end = useRef<HTMLSpanElement>(null);
  useEffect(() => {
    const heading = end.current?.parentElement?.querySelector<HTMLElement>('h1, h2, h3, [role="heading"]');
    if (!heading) return;
    heading.tabIndex = -1;
    heading.style.outline = 'none';
    heading.focus({ preventScroll: true });
  }, []);
  return <span ref={end} hidden />;
}

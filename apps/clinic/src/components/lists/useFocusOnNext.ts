import { type RefObject, useLayoutEffect } from 'react';
import { replaceOpener } from '../layers/useFocusReturn';

const controlsOf = (row: Element | undefined) => [...(row?.querySelectorAll<HTMLElement>('a, [tabindex="0"]') ?? [])];

/** What stands in the next row, or in the one before, where the control stands in its own. */
const findBeside = (row: Element, control: Element) => {
  const list = row.closest('[role="list"], [data-list]');
  const rows = [...(list?.querySelectorAll('[role="listitem"], [data-list-row]') ?? [])].filter(
    (other) => other === row || controlsOf(other).length > 0,
  );
  const place = rows.indexOf(row);
  const controls = controlsOf(rows[place + 1] ?? rows[place - 1]);
  const own = controlsOf(row);
  return controls.at(own.indexOf(control as HTMLElement) - own.length) ?? controls[0] ?? null;
};

/**
 * For a row that leaves its list when it is archived, deleted or ticked off: the keyboard that was on it, or that is
 * still in the question it has opened, goes on to the next row instead of starting again at the top of the page.
 */
export const useFocusOnNext = (row: RefObject<unknown>) => {
  useLayoutEffect(() => {
    const element = row.current as Element;
    // Before it has left the page, where nobody could tell any more what stood beside it.
    return () => {
      if (!globalThis.document) return;
      replaceOpener(element, (opener) => findBeside(element, opener));
      const focused = document.activeElement;
      if (!focused || !element.contains(focused)) return;
      const { top, bottom } = element.getBoundingClientRect();
      const isScrolledAway = bottom < 0 || top > window.innerHeight;
      const next = isScrolledAway ? null : findBeside(element, focused);
      setTimeout(() => document.activeElement === document.body && next?.focus());
    };
  }, [row]);
};

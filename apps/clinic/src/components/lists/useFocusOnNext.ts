import { type RefObject, useLayoutEffect } from 'react';
import { replaceOpener } from '../layers/useFocusMoves';

const controlsOf = (row: Element | undefined) => [...(row?.querySelectorAll<HTMLElement>('a, [tabindex="0"]') ?? [])];

/** The control at the same place in the next row, or in the one before. */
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
 * Moves the focus to the next row when a focused one is removed, because it was archived, deleted or ticked off. This
 * also works from a question that the row has opened. Otherwise the focus would start again at the top of the page. After
 * a click it stays away: people who then press Space, to scroll on, would press what is in the next row.
 */
export const useFocusOnNext = (row: RefObject<unknown>) => {
  useLayoutEffect(() => {
    const element = row.current as Element;
    // A layout effect's clean-up runs while the row is still in the DOM, so that its neighbours can be found.
    return () => {
      if (!globalThis.document) return;
      replaceOpener(element, (opener) => findBeside(element, opener));
      const focused = document.activeElement;
      if (!focused || !element.contains(focused) || !focused.matches(':focus-visible')) return;
      const { top, bottom } = element.getBoundingClientRect();
      const isScrolledAway = bottom < 0 || top > window.innerHeight;
      const next = isScrolledAway ? null : findBeside(element, focused);
      setTimeout(() => document.activeElement === document.body && next?.focus());
    };
  }, [row]);
};

import type { Page } from 'playwright-core';

/** A finger needs 44 pixels; the border of a field, one on each side, doesn't count. */
const LEAST_TARGET = 42;

/** The controls of a page that offer a finger less height than it needs, each with the pixels that it hits. */
export const findMissedByFingers = (page: Page) =>
  page.evaluate((least) => {
    // Within a drawing, a press chooses the nearest part.
    const controls = [
      ...document.querySelectorAll<HTMLElement>('button, a, input, textarea, [role][tabindex]:not(svg *)'),
    ];
    return controls.flatMap((control) => {
      if (control.matches('[disabled], [aria-disabled="true"], [tabindex="-1"]:not([role="radio"])')) return [];
      // Only the keyboard reaches this control.
      if (getComputedStyle(control).pointerEvents === 'none') return [];
      // The whole-day row above a calendar's hours has no more room. A press on its free part opens all of it, large.
      if (control.closest('[data-testid^="all-day-c"]')) return [];
      control.scrollIntoView({ block: 'center', inline: 'center' });
      const { x, y, width, height } = control.getBoundingClientRect();
      if (width === 0 || !control.checkVisibility({ visibilityProperty: true })) return [];
      const [left, top] = [Math.round(x + width / 2), Math.round(y + height / 2)];
      const isHit = (down: number) => control.contains(document.elementFromPoint(left, top + down));
      const reach = (direction: 1 | -1) => {
        let distance = 0;
        while (distance < least && isHit((distance + 1) * direction)) distance += 1;
        return distance;
      };
      const hit = reach(1) + reach(-1) + 1;
      return hit < least ? [`${hit} ${control.getAttribute('aria-label') ?? control.textContent}`] : [];
    });
  }, LEAST_TARGET);

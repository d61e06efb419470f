import type { Page } from 'playwright-core';

/** A letter's marks may lie a little outside its line. */
const SPARE_PIXELS = 3;

/**
 * The texts of a page that are cut off and that no scrolling brings into sight. Those within a drawing don't count: it
 * may show a part of something larger, like a corner of the teeth.
 */
export const findClipped = (page: Page) =>
  page.evaluate((spare) => {
    const isCut = (text: Text) => {
      const range = document.createRange();
      range.selectNodeContents(text);
      const { left, right, top, bottom } = range.getBoundingClientRect();
      let [canScrollAcross, canScrollDown] = [false, false];
      for (let box = text.parentElement; box; box = box.parentElement) {
        const { overflowX, overflowY } = getComputedStyle(box);
        const edge = box.getBoundingClientRect();
        // A box as small as this is for screen readers only.
        if (edge.width <= 1) return false;
        canScrollAcross ||= /auto|scroll/.test(overflowX);
        canScrollDown ||= /auto|scroll/.test(overflowY);
        const isAcross = left < edge.left - spare || right > edge.right + spare;
        const isDown = top < edge.top - spare || bottom > edge.bottom + spare;
        if (!canScrollAcross && overflowX !== 'visible' && isAcross) return true;
        if (!canScrollDown && overflowY !== 'visible' && isDown) return true;
      }
      return !canScrollAcross && (left < -spare || right > innerWidth + spare);
    };
    const found: string[] = [];
    const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
    while (texts.nextNode()) {
      const text = texts.currentNode as Text;
      const isSeen = text.parentElement?.checkVisibility({ visibilityProperty: true });
      const isDrawn = text.parentElement instanceof SVGElement;
      if (isSeen && !isDrawn && text.data.trim() && isCut(text)) found.push(text.data);
    }
    return found;
  }, SPARE_PIXELS);

import type { Page } from 'playwright-core';

/**
 * The numbers, hours and "ل.س." of a page that are shown in part, or broken over two lines, and the words of which only
 * the upper or lower half is seen. What is left out whole is none of them, nor is what can be scrolled to.
 */
export const findCutNumbers = (page: Page) =>
  page.evaluate(() => {
    const NUMBER = /[\d٠-٩]+(?:[.,:/٫٬][\d٠-٩]+)*|ل\.س/g;
    const ROUNDING_PX = 0.1;
    /** The empty space beside the shape of a digit. */
    const SIDE_PX = 1.5;
    /** Boxes up to this size are for screen readers only. */
    const HIDDEN_PX = 2;
    /** The share of a line's height above and below its digits, where the marks of letters stand. */
    const ROOM_FOR_MARKS = 0.25;

    const blockOf = (text: Text) => {
      let block = text.parentElement as HTMLElement;
      while (getComputedStyle(block).display === 'inline') block = block.parentElement as HTMLElement;
      return block;
    };
    const canvas = document.createElement('canvas').getContext('2d') as CanvasRenderingContext2D;
    const canScroll = (overflow: string) => overflow === 'auto' || overflow === 'scroll';

    /** How much of a line an ellipsis covers on either side. */
    const placeOfDots = (block: HTMLElement, line: DOMRect) => {
      const { textOverflow, direction, font, paddingLeft, paddingRight } = getComputedStyle(block);
      const none = { left: 0, right: 0 };
      if (textOverflow !== 'ellipsis') return none;
      const content = document.createRange();
      content.selectNodeContents(block);
      const [box, { left, right, bottom }] = [block.getBoundingClientRect(), content.getBoundingClientRect()];
      const isWider = left < box.left - ROUNDING_PX || right > box.right + ROUNDING_PX;
      const isLastOfMore = bottom > box.bottom + line.height / 2 && line.bottom > box.bottom - line.height / 2;
      if (!isWider && !isLastOfMore) return none;
      canvas.font = font;
      const { width } = canvas.measureText('…');
      return direction === 'rtl'
        ? { left: width + Number.parseFloat(paddingLeft), right: 0 }
        : { left: 0, right: width + Number.parseFloat(paddingRight) };
    };

    /** How much of a line's height can be seen within one box around it. */
    const heightIn = (around: HTMLElement, { top, bottom, height }: DOMRect) => {
      const marks = height * ROOM_FOR_MARKS;
      const from = around.getBoundingClientRect().top + around.clientTop;
      const to = from + around.clientHeight;
      if (around.clientHeight <= HIDDEN_PX || bottom - marks <= from || top + marks >= to) return 'nothing';
      return top + marks < from || bottom - marks > to ? 'part' : 'all';
    };
    const isHalved = (block: HTMLElement, line: DOMRect) => {
      const seen: string[] = [];
      for (let around: HTMLElement | null = block; around; around = around.parentElement) {
        const { overflowY } = getComputedStyle(around);
        if (canScroll(overflowY)) break;
        if (overflowY !== 'visible') seen.push(heightIn(around, line));
      }
      return seen.includes('part') && !seen.includes('nothing');
    };

    /** Whether an ellipsis replaces the whole block: within a line it does so, unless the block is the first. */
    const isLeftOut = (block: HTMLElement, line: DOMRect) => {
      const { left, right } = block.getBoundingClientRect();
      const isInLine = getComputedStyle(block).display === 'inline-block' && block.previousSibling !== null;
      return isInLine && (left < line.left - ROUNDING_PX || right > line.right + ROUNDING_PX);
    };

    /** How much of a number can be seen within its block, and within all boxes around that. */
    const seenOf = (block: HTMLElement, rect: DOMRect, digitWidth: number, isFirst: boolean) => {
      const dots = placeOfDots(block, rect);
      let [isPart, isWide, isHigh] = [false, true, true];
      for (let around: HTMLElement | null = block; around; around = around.parentElement) {
        const { overflowX, overflowY, textOverflow } = getComputedStyle(around);
        const { clientLeft, clientWidth } = around;
        const box = around.getBoundingClientRect();
        if (around !== block && textOverflow === 'ellipsis' && isLeftOut(block, box)) return 'nothing';
        // What can be scrolled to is not cut by anything further out either.
        isWide &&= !canScroll(overflowX);
        isHigh &&= !canScroll(overflowY);
        if (isWide && overflowX !== 'visible') {
          const [left, right] = [box.left + clientLeft, box.left + clientLeft + clientWidth];
          if (clientWidth <= HIDDEN_PX || rect.right < left + SIDE_PX || rect.left > right - SIDE_PX) return 'nothing';
          isPart ||= rect.left < left - SIDE_PX || rect.right > right + SIDE_PX;
          if (around === block && (dots.left || dots.right)) {
            const [shownLeft, shownRight] = [left + dots.left, right - dots.right];
            // The first letter of a text is never replaced.
            if (!isFirst && (rect.right < shownLeft + digitWidth || rect.left > shownRight - digitWidth))
              return 'nothing';
            isPart ||= rect.left < shownLeft - SIDE_PX || rect.right > shownRight + SIDE_PX;
          }
        }
        if (isHigh && overflowY !== 'visible') {
          const seen = heightIn(around, rect);
          if (seen === 'nothing') return seen;
          isPart ||= seen === 'part';
        }
      }
      return isPart ? 'part' : 'all';
    };

    // A number can consist of several texts: its decimals have a colour of their own.
    const textsOf = new Map<HTMLElement, Text[]>();
    const walker = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
    while (walker.nextNode()) {
      const text = walker.currentNode as Text;
      if (!text.parentElement?.checkVisibility({ visibilityProperty: true, opacityProperty: true })) continue;
      const block = blockOf(text);
      textsOf.set(block, [...(textsOf.get(block) ?? []), text]);
    }
    const cut = [...textsOf].flatMap(([block, texts]) => {
      const whole = texts.map(({ data }) => data).join('');
      return [...whole.matchAll(NUMBER)].flatMap(({ 0: number, index }) => {
        let before = 0;
        const rects = texts.flatMap((text) => {
          const [from, to] = [Math.max(index - before, 0), Math.min(index + number.length - before, text.length)];
          before += text.length;
          if (from >= to) return [];
          const range = document.createRange();
          range.setStart(text, from);
          range.setEnd(text, to);
          return [...range.getClientRects()].filter(({ width }) => width > 0);
        });
        const digitWidth = rects.reduce((sum, { width }) => sum + width, 0) / number.length;
        const isFirst = !/[\p{L}\p{Nd}]/u.test(whole.slice(0, index));
        // The boxes of two lines can overlap.
        const [first] = rects;
        const isBroken = first && rects.some(({ top }) => top > first.top + first.height / 2);
        const seen = new Set(rects.map((rect) => seenOf(block, rect, digitWidth, isFirst)));
        return isBroken || seen.size > 1 || seen.has('part') ? [`${number} in "${whole}"`] : [];
      });
    });
    const halved = [...textsOf].flatMap(([block, texts]) =>
      texts.flatMap((text) => {
        const range = document.createRange();
        range.selectNodeContents(text);
        return [...range.getClientRects()].some((line) => isHalved(block, line)) ? [`half of "${text.data}"`] : [];
      }),
    );
    const fields = [...document.querySelectorAll('input')].filter(
      ({ value, placeholder, clientWidth, scrollWidth }) =>
        /[\d٠-٩]/.test(value || placeholder) && clientWidth > HIDDEN_PX && scrollWidth > clientWidth,
    );
    return [...cut, ...halved, ...fields.map(({ value, placeholder }) => `${value || placeholder} in a field`)];
  });

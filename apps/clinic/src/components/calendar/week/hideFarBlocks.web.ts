import type { ScrollView } from 'react-native';
import { blocksIn } from '../interaction/blockMark';

/**
 * Takes blocks out of the layout that are out of view while a grid is zoomed: each step of that resizes all others.
 * `keep` names the part of the day that is in view, in per cent; `end` brings all blocks back.
 */
export const hideFarBlocks = (grid: ScrollView | null) => {
  const boxes = (grid ? blocksIn(grid.getScrollableNode()) : [])
    .map((button) => button.parentElement as HTMLElement)
    // A hidden element would lose the focus.
    .filter((box) => !box.contains(document.activeElement))
    .map((box) => {
      const from = Number.parseFloat(box.style.top);
      return { box, from, to: from + Number.parseFloat(box.style.height), isHidden: false };
    });
  const keep = (start: number, end: number) => {
    for (const block of boxes) {
      const isHidden = block.to < start || block.from > end;
      if (isHidden !== block.isHidden) block.box.style.display = isHidden ? 'none' : '';
      block.isHidden = isHidden;
    }
  };
  return { keep, end: () => keep(0, 100) };
};

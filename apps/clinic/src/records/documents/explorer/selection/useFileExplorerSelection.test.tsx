/*
 * Drives the selection hook through its operations and through changes of the shown ids, and
 * compares the selection, the focus and the mode after each step. The steps of one test share a
 * rendered hook, so each builds on those before it.
 */
import { act, renderHook } from '@testing-library/react';
import { expect, it } from 'vitest';
import { type FileExplorerSelection, useFileExplorerSelection } from './useFileExplorerSelection';

const ALL = [...'abcde'];

const start = () => {
  const { result, rerender } = renderHook(({ ids }) => useFileExplorerSelection([...ids]), {
    initialProps: { ids: ALL },
  });
  return {
    /** What is selected and has the focus afterwards, and whether documents are being selected. */
    after: (step: (selection: FileExplorerSelection) => void) => {
      act(() => step(result.current));
      // Read again after `act`, because the step may have caused a new render.
      const { selected, focusId, selectionMode } = result.current;
      return [[...selected].join(''), focusId, selectionMode];
    },
    show: (ids: string) => rerender({ ids: [...ids] }),
  };
};

it('extends a range from where it began, and from its target where none began', () => {
  const { after } = start();
  expect(after(({ selectTo }) => selectTo('c', 'range', ALL))).toEqual(['c', 'c', true]);
  expect(after(({ selectTo }) => selectTo('e', 'range', ALL))).toEqual(['cde', 'e', true]);
  // The range still begins at `c`, so this one replaces `cde` instead of adding to it.
  expect(after(({ selectTo }) => selectTo('a', 'range', ALL))).toEqual(['abc', 'a', true]);
  expect(after(({ selectTo }) => selectTo('b', 'only'))).toEqual(['b', 'b', true]);
});

it('stays in selection mode when the last document is deselected, until that mode is left', () => {
  const { after, show } = start();
  expect(after(({ enterSelectionMode }) => enterSelectionMode('b'))).toEqual(['b', 'b', true]);
  // Toggling leaves the mode as it is, unlike the disappearance of the last selected document.
  expect(after(({ toggle }) => toggle('b'))).toEqual(['', 'b', true]);
  show('abcd');
  // Called without ids, it must take those of the latest render, which no longer include `e`.
  expect(after(({ selectAll }) => selectAll())).toEqual(['abcd', 'd', true]);
  expect(after(({ exitSelectionMode }) => exitSelectionMode())).toEqual(['', null, false]);
});

it('deselects documents that are gone, and leaves selection mode with the last of them', () => {
  const { after, show } = start();
  after(({ enterSelectionMode }) => enterSelectionMode('a'));
  after(({ toggle }) => toggle('b'));
  show('bcde');
  expect(after(() => {})).toEqual(['b', 'b', true]);
  show('cde');
  // Only the selection is trimmed: the focus stays on `b` although it is gone.
  expect(after(() => {})).toEqual(['', 'b', false]);
  // A document that comes back, as when a filter is removed, isn't selected again.
  show('abcde');
  expect(after(() => {})).toEqual(['', 'b', false]);
});

it('moves the keyboard’s focus, and keeps or clears the selection', () => {
  const { after } = start();
  after(({ toggle }) => toggle('b'));
  expect(after(({ moveFocus }) => moveFocus('c', false))).toEqual(['b', 'c', false]);
  expect(after(({ moveFocus }) => moveFocus('d', true))).toEqual(['', 'd', false]);
  // Clearing the selection also moved the range's start to `d`, so `b` and `c` stay out.
  expect(after(({ selectTo }) => selectTo('e', 'range', ALL))).toEqual(['de', 'e', true]);
  // A blur of `a` must not take the focus from `e`.
  expect(after(({ blurFocus }) => blurFocus('a'))).toEqual(['de', 'e', true]);
  expect(after(({ blurFocus }) => blurFocus('e'))).toEqual(['de', null, true]);
});

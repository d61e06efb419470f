import type { GridCell } from '../cells';
import type { BlockHandle } from './handlePlaces';

type KeyPress = { key: string; preventDefault: () => void };

/** Arrow keys on a handle move an edge or a block by a row, and a block also by a day. */
export const handleKeys = (
  handle: BlockHandle,
  direction: 'ltr' | 'rtl',
  onStep: (handle: BlockHandle, step: GridCell) => void,
) => ({
  // Screen readers pass arrow keys to the page only where the role has a use for them, as a slider has.
  role: 'slider' as const,
  tabIndex: 0 as const,
  onKeyDown: (press: KeyPress) => {
    const nextDay = direction === 'rtl' ? 'ArrowLeft' : 'ArrowRight';
    const row = { ArrowUp: -1, ArrowDown: 1 }[press.key] ?? 0;
    const isSideways = handle === 'move' && (press.key === 'ArrowLeft' || press.key === 'ArrowRight');
    const column = isSideways ? (press.key === nextDay ? 1 : -1) : 0;
    if (!row && !column) return;
    press.preventDefault();
    onStep(handle, { column, row });
  },
});

import { useIsTabInFront } from '#/components/tabs/tabInFront';
import type { KeyPress } from '#/device/keyboard';
import type { HotkeyDefinition } from '#/library/hotkeys/hotkeyManager';
import { useHotkeys } from '#/library/hotkeys/useHotkeys';
import { type ArrowKey, nextIndex } from './selection/nextIndex';
import type { FileExplorerSelection } from './selection/useFileExplorerSelection';

const ARROWS: readonly ArrowKey[] = ['ArrowUp', 'ArrowDown', 'ArrowLeft', 'ArrowRight'];
const WITH = ['', 'Shift+', 'Mod+', 'Mod+Shift+'];

type Options = {
  /** Those in sight, in their order. */
  ids: readonly string[];
  columns: number;
  selection: FileExplorerSelection;
  isSelecting: boolean;
  /** Moves the focus to a document. */
  reach: (id: string) => void;
  openMenu: (id: string) => void;
  /** Absent for whoever may delete none. */
  onDelete: ((ids: readonly string[]) => void) | undefined;
};

/** What a keyboard does with documents. Enter presses the one that has the focus, as any button. */
export const useExplorerKeys = ({ ids, columns, selection, isSelecting, reach, openMenu, onDelete }: Options) => {
  const isActive = useIsTabInFront() && ids.length > 0;
  const { focusId, selected, selectionMode } = selection;

  const move = (key: ArrowKey, { shiftKey, ctrlKey, metaKey }: KeyPress) => {
    const place = ids.indexOf(focusId ?? '');
    const target = ids[place < 0 ? 0 : nextIndex(place, key, columns, ids.length, true)];
    if (target === undefined) return;
    if (shiftKey) selection.selectTo(target, 'range', ids);
    else selection.moveFocus(target, !(ctrlKey || metaKey || selectionMode));
    reach(target);
  };

  const bind = (hotkey: string, run: (press: KeyPress) => void): HotkeyDefinition => ({
    hotkey,
    callback: (press) => {
      press.preventDefault();
      run(press);
    },
  });
  const arrows = ARROWS.flatMap((key) => WITH.map((held) => bind(held + key, (press) => move(key, press))));
  const showMenu = () => focusId && openMenu(focusId);
  const selectAll = () => {
    selection.enterSelectionMode();
    selection.selectAll(ids);
  };
  const stopSelecting = () => {
    selection.exitSelectionMode();
    // The keyboard is still there.
    if (focusId) selection.selectTo(focusId, 'focus');
  };
  const remove = () => onDelete?.(selected.size > 0 ? [...selected] : focusId ? [focusId] : []);

  useHotkeys(
    isActive
      ? [
          ...arrows,
          bind('Mod+A', selectAll),
          bind('ContextMenu', showMenu),
          bind('Shift+F10', showMenu),
          ...(isSelecting ? [bind('Escape', stopSelecting)] : []),
          ...(onDelete ? [bind('Delete', remove), bind('Backspace', remove)] : []),
        ]
      : [],
  );
};

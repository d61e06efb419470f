import { useIsTabInFront } from '#/components/tabs/tabInFront';
import type { KeyPress } from '#/device/keyboard';
import type { HotkeyDefinition } from '#/library/hotkeys/hotkeyManager';
import { useHotkeys } from '#/library/hotkeys/useHotkeys';
import { type ArrowKey, nextIndex } from './selection/nextIndex';
import type { FileExplorerSelection } from './selection/useFileExplorerSelection';

const ARROWS: readonly ArrowKey[] = ['ArrowUp', 'ArrowDown', 'ArrowLeft', 'ArrowRight'];
const MODIFIERS = ['', 'Shift+', 'Mod+', 'Mod+Shift+'];
/** The application is in Arabic alone. */
const IS_RTL = true;

type Options = {
  /** The documents of the list in their order, without those of collapsed groups. */
  ids: readonly string[];
  columns: number;
  selection: FileExplorerSelection;
  isSelecting: boolean;
  /** Moves the focus to a document. */
  reach: (id: string) => void;
  openMenu: (id: string) => void;
  /** Absent for members who may delete none of the documents. */
  onDelete: ((ids: readonly string[]) => void) | undefined;
};

/** The explorer's keys, but for Enter, to which the focused `Cell` listens itself. */
export const useExplorerKeys = ({ ids, columns, selection, isSelecting, reach, openMenu, onDelete }: Options) => {
  const isActive = useIsTabInFront() && ids.length > 0;
  const { focusId, selected, selectionMode } = selection;

  const move = (key: ArrowKey, { shiftKey, ctrlKey, metaKey }: KeyPress) => {
    const place = ids.indexOf(focusId ?? '');
    const target = ids[place < 0 ? 0 : nextIndex(place, key, columns, ids.length, IS_RTL)];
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
  const arrows = ARROWS.flatMap((key) => MODIFIERS.map((held) => bind(held + key, (press) => move(key, press))));
  const showMenu = () => focusId && openMenu(focusId);
  const selectAll = () => {
    selection.enterSelectionMode();
    selection.selectAll(ids);
  };
  const stopSelecting = () => {
    selection.exitSelectionMode();
    // The cell still has the keyboard's focus.
    if (focusId) selection.selectTo(focusId, 'focus');
  };
  const remove = () => onDelete?.(selected.size > 0 ? [...selected] : ids.filter((id) => id === focusId));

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

/*
 * Keeps the selection, the start of a range, the keyboard's focus and the selection mode in one
 * state object. Most operations go through `change`, which merges a partial update into the former
 * state, so that several calls in a row build on one another. While rendering, the stored state is
 * compared with the shown ids, and selected ids that aren't among them are dropped before the
 * caller sees them.
 */
import { useMemo, useRef, useState } from 'react';
import { toggled } from '#/utils/toggled';
import { rangeBetween } from './rangeBetween';

type Selection = {
  selectionMode: boolean;
  selected: ReadonlySet<string>;
  /** Where a range starts. */
  anchor: string | null;
  /** The document that has the keyboard's focus. */
  focusId: string | null;
};

type SelectToMode = 'focus' | 'toggle' | 'range' | 'only';

const NOTHING: Selection = { selectionMode: false, selected: new Set(), anchor: null, focusId: null };

/** Deselects documents that are no longer shown: deleted, perhaps on another device, or in a collapsed group. */
const withoutGone = (selection: Selection, shownIds: readonly string[]): Selection => {
  if (selection.selected.size === 0) return selection;
  const kept = new Set(shownIds.filter((id) => selection.selected.has(id)));
  // The same object tells the hook that nothing has changed. A new one each time would make it set
  // state in render after render.
  if (kept.size === selection.selected.size) return selection;
  return { ...selection, selected: kept, selectionMode: selection.selectionMode && kept.size > 0 };
};

/**
 * Which documents of an explorer are selected, and which one has the keyboard's focus. `shownIds` are its documents
 * without those of collapsed groups. The operations are stable functions.
 */
export const useFileExplorerSelection = (shownIds: readonly string[]) => {
  const [stored, setSelection] = useState(NOTHING);
  const selection = withoutGone(stored, shownIds);
  // React renders again at once with the trimmed state. It is stored and not just derived, so that
  // a document that comes back isn't selected again.
  if (selection !== stored) setSelection(selection);

  // Lets `selectAll` find the current ids, although the operations are made only once.
  const latest = useRef(shownIds);
  latest.current = shownIds;

  const operations = useMemo(() => {
    const change = (step: (former: Selection) => Partial<Selection>) =>
      setSelection((former) => ({ ...former, ...step(former) }));
    const toggle = (id: string) =>
      change(({ selected }) => ({ selected: toggled(selected, id), anchor: id, focusId: id }));
    const selectOnly = (id: string) =>
      change(() => ({ selectionMode: true, selected: new Set([id]), anchor: id, focusId: id }));
    const selectRange = (id: string, orderedIds: readonly string[]) =>
      change(({ anchor }) => {
        // The anchor stays where it was: from `c`, a range to `e` and then one to `a` give `cde`
        // and `abc`.
        const from = anchor ?? id;
        // Empty when `orderedIds` lacks the target, as with the default list of `selectTo`; the
        // target is then selected alone.
        const range = rangeBetween(orderedIds, from, id);
        return {
          selectionMode: true,
          selected: new Set(range.length > 0 ? range : [id]),
          anchor: from,
          focusId: id,
        };
      });
    return {
      enterSelectionMode: (id?: string) => (id ? selectOnly(id) : change(() => ({ selectionMode: true }))),
      exitSelectionMode: () => setSelection(NOTHING),
      toggle,
      selectAll: (ids: readonly string[] = latest.current) =>
        change(() => ({ selected: new Set(ids), anchor: ids[0] ?? null, focusId: ids.at(-1) ?? null })),
      clearSelection: () => change(() => ({ selected: NOTHING.selected, anchor: null, focusId: null })),
      // An empty list also drops the anchor and the focus; any other list keeps both.
      setSelectedIds: (ids: readonly string[]) =>
        change(() => ({ selected: new Set(ids), ...(ids.length === 0 && { anchor: null, focusId: null }) })),
      selectTo: (id: string, mode: SelectToMode, orderedIds: readonly string[] = []) => {
        // The anchor doesn't follow, so a later range still starts where it did.
        if (mode === 'focus') change(() => ({ focusId: id }));
        else if (mode === 'toggle') toggle(id);
        else if (mode === 'range') selectRange(id, orderedIds);
        else selectOnly(id);
      },
      moveFocus: (id: string, clearsSelection: boolean) =>
        change(() => ({ focusId: id, ...(clearsSelection && { selected: NOTHING.selected, anchor: id }) })),
      // A blur that comes after the focus has moved to another id changes nothing.
      blurFocus: (id: string) => change(({ focusId }) => ({ focusId: focusId === id ? null : focusId })),
    };
  }, []);

  const { selectionMode, selected, focusId } = selection;
  return {
    selectionMode,
    selected,
    count: selected.size,
    focusId,
    isSelected: (id: string) => selected.has(id),
    ...operations,
  };
};

export type FileExplorerSelection = ReturnType<typeof useFileExplorerSelection>;

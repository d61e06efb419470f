import type { LegendListRef } from '@legendapp/list/react-native';
import { type RefObject, useMemo, useRef } from 'react';
import type { View } from 'react-native';
import type { ExplorerLine } from './toLines';

/** Whether no element has the focus. False on phones, which have no `document`. */
const hasNobodyFocus = () => {
  const page = globalThis.document;
  return page !== undefined && page.activeElement === page.body;
};

/**
 * Moves the keyboard's focus to documents, also to those whose cells the list has not rendered yet. `focusId` is the
 * focused document: when it moves to another place, it gets a new cell, which takes the focus over.
 */
export const useCellFocus = (
  list: RefObject<LegendListRef | null>,
  lines: readonly ExplorerLine[],
  focusId: string | null,
) => {
  const latest = useRef({ lines, focusId });
  latest.current = { lines, focusId };
  return useMemo(() => {
    const buttons = new Map<string, View>();
    let awaited: string | undefined;
    return {
      /** Returns a function that forgets the cell. */
      register: (id: string, button: View) => {
        buttons.set(id, button);
        if (id === awaited) {
          awaited = undefined;
          button.focus();
        } else if (id === latest.current.focusId && hasNobodyFocus()) {
          // The cell may only be rendered because somebody scrolls past it.
          (button as unknown as Partial<HTMLElement>).focus?.({ preventScroll: true });
        }
        return () => {
          if (buttons.get(id) === button) buttons.delete(id);
        };
      },
      /** Focuses a document, once the list has scrolled to it if its cell isn't rendered. */
      reach: (id: string) => {
        const button = buttons.get(id);
        awaited = button ? undefined : id;
        if (button) return button.focus();
        const index = latest.current.lines.findIndex(
          (line) => line.kind === 'documents' && line.documents.some((document) => document.id === id),
        );
        void list.current?.scrollIndexIntoView({ index, animated: false });
      },
      /** Focuses a document unless something else has the focus by now. */
      takeBack: (id: string) => {
        if (hasNobodyFocus()) buttons.get(id)?.focus();
      },
      buttonOf: (id: string) => buttons.get(id),
    };
  }, [list]);
};

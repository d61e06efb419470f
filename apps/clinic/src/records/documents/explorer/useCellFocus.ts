import type { LegendListRef } from '@legendapp/list/react-native';
import { type RefObject, useMemo, useRef } from 'react';
import type { View } from 'react-native';
import type { ExplorerLine } from './toLines';

/** Never on phones. */
const hasNobodyFocus = () => {
  const page = globalThis.document;
  return page !== undefined && page.activeElement === page.body;
};

/**
 * Finds the cells of documents for the keyboard, also those that are not drawn yet. `focusId` is the document that the
 * keyboard is at: its cell is another one when its place has changed.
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
      /** Returns what forgets the cell. */
      register: (id: string, button: View) => {
        buttons.set(id, button);
        if (id === awaited) button.focus();
        else if (id === latest.current.focusId && hasNobodyFocus()) {
          // Also while somebody scrolls past it.
          (button as unknown as Partial<HTMLElement>).focus?.({ preventScroll: true });
        }
        return () => {
          if (buttons.get(id) === button) buttons.delete(id);
        };
      },
      reach: (id: string) => {
        const button = buttons.get(id);
        awaited = button ? undefined : id;
        if (button) return button.focus();
        const index = latest.current.lines.findIndex(
          (line) => line.kind === 'documents' && line.documents.some((document) => document.id === id),
        );
        void list.current?.scrollIndexIntoView({ index, animated: false });
      },
      takeBack: (id: string) => {
        if (hasNobodyFocus()) buttons.get(id)?.focus();
      },
      buttonOf: (id: string) => buttons.get(id),
    };
  }, [list]);
};

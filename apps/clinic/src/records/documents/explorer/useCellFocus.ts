import type { LegendListRef } from '@legendapp/list/react-native';
import { type RefObject, useMemo, useRef } from 'react';
import type { View } from 'react-native';
import type { ExplorerLine } from './toLines';

/** Finds the cells of documents for the keyboard, also those that are not drawn yet. */
export const useCellFocus = (list: RefObject<LegendListRef | null>, lines: readonly ExplorerLine[]) => {
  const latest = useRef(lines);
  latest.current = lines;
  return useMemo(() => {
    const buttons = new Map<string, View>();
    let awaited: string | undefined;
    return {
      /** Returns what forgets the cell. */
      register: (id: string, button: View) => {
        buttons.set(id, button);
        if (id === awaited) button.focus();
        return () => {
          if (buttons.get(id) === button) buttons.delete(id);
        };
      },
      reach: (id: string) => {
        const button = buttons.get(id);
        awaited = button ? undefined : id;
        if (button) return button.focus();
        const index = latest.current.findIndex(
          (line) => line.kind === 'documents' && line.documents.some((document) => document.id === id),
        );
        void list.current?.scrollIndexIntoView({ index, animated: false });
      },
      takeBack: (id: string) => {
        if (globalThis.document?.activeElement === globalThis.document?.body) buttons.get(id)?.focus();
      },
      buttonOf: (id: string) => buttons.get(id),
    };
  }, [list]);
};

import { useEffect, useRef, useState } from 'react';
import { ActionEntries } from '#/components/layers/ActionsMenu';
import type { Anchor } from '#/components/layers/popups.types';
import { MenuSurface } from '#/components/layers/ResponsiveMenu';
import { documentDisplayName } from '#/library/files/documentNames';
import type { ExplorerDocument } from '../ExplorerDocument';
import { type DocumentOperations, useDocumentActions } from './useDocumentActions';

/** Where a menu opens, and what gets the focus back. */
export type MenuOpener = Anchor & { focus: () => void };

/** One menu for all documents: of hundreds, only a few ever open theirs. */
export const useDocumentMenu = () => {
  const opener = useRef<MenuOpener>(null);
  const next = useRef<() => void>(undefined);
  const [{ id, isOpen }, setState] = useState<{ id?: string; isOpen: boolean }>({ isOpen: false });
  return {
    /** The document whose menu was opened. It stays while the menu closes. */
    id,
    isOpen,
    opener,
    open: (documentId: string, from: MenuOpener) => {
      opener.current = from;
      setState({ id: documentId, isOpen: true });
    },
    close: () => setState((state) => ({ ...state, isOpen: false })),
    /** Runs an action that moves the focus, such as renaming, once the menu is gone: an open menu traps the focus. */
    runOnceGone: (run: () => void) => {
      next.current = run;
    },
    /** The action that `runOnceGone` was given. */
    next,
  };
};

type Props = {
  menu: ReturnType<typeof useDocumentMenu>;
  /** The documents that the menu is for; none once they were deleted elsewhere. */
  documents: readonly ExplorerDocument[];
  operations: DocumentOperations;
};

/** The actions for a document, or for all that are selected together with it. */
export function DocumentMenu({ menu, documents, operations }: Props) {
  const { id, isOpen, opener, close, next } = menu;
  if (id === undefined) return null;
  const [document] = documents;
  return (
    <MenuSurface
      about={documents.length === 1 ? documentDisplayName(document?.name) : undefined}
      placement="bottom right"
      offset={2}
      isOpen={isOpen && document !== undefined}
      close={close}
      anchorRef={opener}
      finalFocusRef={opener}
    >
      <Entries documents={documents} operations={operations} next={next} />
    </MenuSurface>
  );
}

function Entries({ documents, operations, next }: Omit<Props, 'menu'> & Pick<Props['menu'], 'next'>) {
  useEffect(
    () => () => {
      const run = next.current;
      next.current = undefined;
      // Later, since the menu returns the focus to its opener right after it has gone.
      if (run) setTimeout(run);
    },
    [next],
  );
  return <ActionEntries actions={useDocumentActions(documents, operations)} testID="document-menu" />;
}

import { useEffect, useRef, useState } from 'react';
import { ActionEntries } from '#/components/layers/ActionsMenu';
import type { Anchor } from '#/components/layers/popups.types';
import { MenuSurface } from '#/components/layers/ResponsiveMenu';
import { documentDisplayName } from '#/library/files/documentNames';
import type { ExplorerDocument } from '../ExplorerDocument';
import { type DocumentOperations, useDocumentActions } from './useDocumentActions';

/** Where a menu opens, and what gets the focus back. */
export type MenuOpener = Anchor & { focus: () => void };

/** One menu for all documents: only a few of hundreds are ever asked for theirs. */
export const useDocumentMenu = () => {
  const opener = useRef<MenuOpener>(null);
  const next = useRef<() => void>(undefined);
  const [{ id, isOpen }, setState] = useState<{ id?: string; isOpen: boolean }>({ isOpen: false });
  return {
    /** Stays while the menu leaves. */
    id,
    isOpen,
    opener,
    open: (documentId: string, from: MenuOpener) => {
      opener.current = from;
      setState({ id: documentId, isOpen: true });
    },
    close: () => setState((state) => ({ ...state, isOpen: false })),
    /** For what takes the focus itself: as long as it is there, the menu keeps that. */
    runOnceGone: (run: () => void) => {
      next.current = run;
    },
    next,
  };
};

type Props = {
  menu: ReturnType<typeof useDocumentMenu>;
  /** What it is about; nothing once that was deleted elsewhere. */
  documents: readonly ExplorerDocument[];
  operations: DocumentOperations;
};

/** What can be done with a document, or with all that are selected along with it. */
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
      // The menu gives the focus back right after it has gone.
      if (run) setTimeout(run);
    },
    [next],
  );
  return <ActionEntries actions={useDocumentActions(documents, operations)} testID="document-menu" />;
}

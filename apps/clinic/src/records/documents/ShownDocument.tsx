/*
 * Keeps the open document's id in the page's address and shows that document in a gallery loaded
 * on demand. The hook reads and sets the id; the component turns it into an open or closed gallery
 * and sorts the documents for paging. Setting the id to null closes the viewer.
 */
import { Suspense, useCallback, useMemo, useRef } from 'react';
import { type LayerState, lazyPart } from '#/components/lazyPart';
import { useIsTabInFront } from '#/components/tabs/tabInFront';
import { parseAsString } from '#/library/lists/urlState/parsers';
import { useUrlState } from '#/library/lists/urlState/useUrlState';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useNullableOrganization } from '#/library/user/organizationContext';
import type { ExplorerDocument } from './ExplorerDocument';
import { useExplorerOrderPreferences } from './explorer/order/explorerPreferences';
import { explorerOrder } from './viewer/explorerOrder';
import type { DocumentsGalleryProps } from './viewer/ViewerProps';

const DocumentsGallery = lazyPart<DocumentsGalleryProps & LayerState>(async () => ({
  default: (await import('./viewer/DocumentsGallery')).DocumentsGallery,
}));

const parsers = { documentId: parseAsString };

/** The id of the open document. It stands in the page's address, so that it can be linked to and survives a reload. */
export const useShownDocumentId = () => {
  const { organizationId } = useNullableOrganization();
  const [{ documentId }, setValues] = useUrlState(parsers, organizationId);
  // Passing null removes the open document, which is how the viewer is closed.
  const show = useCallback((id: string | null) => setValues({ documentId: id }), [setValues]);
  return [documentId, show] as const;
};

/**
 * One shared array, so a closed gallery gets the same empty list on each render.
 */
const NONE: readonly ExplorerDocument[] = [];

type Props = DocumentsGalleryProps & { isOfTreatment: boolean };

/** The viewer over the tab. It pages through the documents in the order of the list beneath it. */
export function ShownDocument({ documents, documentId, isOfTreatment, ...gallery }: Props) {
  const { locale } = useLocale();
  const { sortBy, groupBy } = useExplorerOrderPreferences({ allowTreatmentGrouping: !isOfTreatment });
  // In a tab behind another one the viewer counts as closed, but the address keeps the id, so it
  // opens again when the tab returns to the front.
  const shownId = useIsTabInFront() ? documentId : null;
  const isOpen = shownId !== null;
  const isWanted = useRef(false);
  // Once true, this stays true: the gallery's code isn't loaded before the first opening, and
  // afterwards the gallery stays mounted and is closed through isOpen.
  isWanted.current ||= isOpen;
  // Sorting is skipped while closed. The current time is taken when the order is computed, not on
  // every render, so paging doesn't reorder the documents.
  const ordered = useMemo(
    () => (isOpen ? explorerOrder(documents, { sortBy, groupBy, locale, now: Date.now() }) : NONE),
    [isOpen, documents, sortBy, groupBy, locale],
  );
  if (!isWanted.current) return null;
  return (
    <Suspense fallback={null}>
      <DocumentsGallery
        documents={ordered}
        documentId={shownId}
        isOpen={isOpen}
        onClose={() => gallery.onChange(null)}
        {...gallery}
      />
    </Suspense>
  );
}

import { useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { showToast } from '#/components/toast';
import { successorOf } from './successorOf';
import type { DocumentsGalleryProps } from './ViewerProps';

/** The debounce of `onChange`: people who turn the page sooner are still looking for a document. */
const CHANGE_DEBOUNCE_MS = 300;

/**
 * Which document the gallery shows. A press turns to the next one at once, and `onChange` is called afterwards, since
 * writing it into the page's address takes longer. When another device deletes the shown document, the next one takes
 * its place.
 */
export const useShownDocument = ({
  documents,
  documentId,
  onChange,
}: Pick<DocumentsGalleryProps, 'documents' | 'documentId' | 'onChange'>) => {
  const [shownId, show] = useState(documentId);
  const [seenId, see] = useState(documentId);
  /** The last id that came as `documentId`, or went to `onChange`. */
  const agreedId = useRef(documentId);
  if (documentId !== seenId) {
    see(documentId);
    if (documentId !== agreedId.current) {
      agreedId.current = documentId;
      show(documentId);
    }
  }
  useEffect(() => {
    const isAnswerAwaited = agreedId.current !== documentId;
    if (isAnswerAwaited || shownId === documentId) return;
    const tell = () => {
      agreedId.current = shownId;
      onChange(shownId);
    };
    const timer = setTimeout(tell, shownId === null ? 0 : CHANGE_DEBOUNCE_MS);
    return () => clearTimeout(timer);
  }, [shownId, documentId, onChange]);

  const ids = useMemo(() => documents.map(({ id }) => id), [documents]);
  const index = shownId === null ? -1 : ids.indexOf(shownId);
  const lastIds = useRef<readonly string[]>([]);
  useLayoutEffect(() => {
    if (shownId !== null && index < 0 && lastIds.current.includes(shownId)) {
      showToast({ id: 'document-gone', text: 'حُذف الملف الذي كان معروضًا.', tone: 'warning' });
      show(successorOf(shownId, lastIds.current, ids));
    }
    lastIds.current = index < 0 ? [] : ids;
  }, [shownId, index, ids]);

  return { ids, index, show };
};

import { useMemo } from 'react';
import { useLiveQuery } from '#/library/data/liveQueries';
import { createBuildPatientDocumentsQuery } from './createBuildPatientDocumentsQuery';
import { type DocumentRow, decodeDocumentRow } from './decodeDocumentRow';
import type { ExplorerDocument } from './ExplorerDocument';

/** Memoised by row: while one of 300 documents is being uploaded, the others are not rendered again. */
const decoded = new WeakMap<DocumentRow, ExplorerDocument>();
const decode = (row: DocumentRow) => {
  const known = decoded.get(row) ?? decodeDocumentRow(row);
  decoded.set(row, known);
  return known;
};

/** A patient's documents, or only those of one treatment. `documents` is undefined until they are read. */
export const usePatientDocuments = ({
  patientId,
  treatmentId,
}: {
  patientId: string;
  treatmentId?: string;
}): { documents: readonly ExplorerDocument[] | undefined; refresh: () => Promise<void> } => {
  const build = createBuildPatientDocumentsQuery(patientId, treatmentId);
  const { data, error, refresh } = useLiveQuery(build, 'patient:documents');
  if (error && !data) throw error;
  return { documents: useMemo(() => data?.map(decode), [data]), refresh };
};

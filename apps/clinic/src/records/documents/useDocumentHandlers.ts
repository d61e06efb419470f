/*
 * Renames and deletes documents in the database, and asks the engine to keep a file offline or to
 * forget it. Each handler catches its own failure and turns it into a toast, so callers get no
 * rejection to handle. A deletion touches the database first and the engine second.
 */
import { useMemo } from 'react';
import { showToast } from '#/components/toast';
import { useSystem } from '#/library/data/liveQueries';
import { explainFailure } from '#/library/explainFailure';
import { deletePatientDocuments } from './deletePatientDocuments';
import type { FileExplorerProps } from './explorer/FileExplorer.types';
import { renamePatientDocument } from './renamePatientDocument';

/**
 * `outcome` tells the user what state things are in after the failure, for example that the name
 * stayed as it was.
 */
const tellFailure = (error: unknown, outcome: string) =>
  showToast({ id: 'document-not-changed', text: explainFailure(error, outcome), tone: 'error' });

/** The explorer's handlers that change documents. A toast says when a change fails. */
export const useDocumentHandlers = (): Pick<FileExplorerProps, 'onRename' | 'onDelete' | 'onKeepOffline'> => {
  const { db, ensureDocuments } = useSystem();
  return useMemo(
    () => ({
      onRename: async ({ id }, name) => {
        try {
          await renamePatientDocument(db, { documentId: id, name });
        } catch (error) {
          tellFailure(error, 'بقي الاسم كما كان');
        }
      },
      onDelete: async (documents) => {
        // `?? []` lets `flatMap` skip documents that have no file.
        const fileIds = documents.flatMap(({ file_id }) => file_id ?? []);
        try {
          await deletePatientDocuments(db, { documentIds: documents.map(({ id }) => id), fileIds });
        } catch (error) {
          // The return matters: the documents still exist, so the engine must not forget their
          // bytes.
          return tellFailure(error, 'لم يُحذف شيء');
        }
        // If this fails, the engine removes the bytes at its next start.
        await ensureDocuments()
          .then((engine) => engine.forgetFiles(fileIds))
          .catch(() => {});
      },
      onKeepOffline: async ({ file_id }, isKept) => {
        if (!file_id) return;
        try {
          // Starting the engine is inside the `try` as well, so a failed start also gives the
          // toast.
          await (await ensureDocuments()).setKeptOffline(file_id, isKept);
        } catch (error) {
          tellFailure(error, 'لم يتغيّر شيء');
        }
      },
    }),
    [db, ensureDocuments],
  );
};

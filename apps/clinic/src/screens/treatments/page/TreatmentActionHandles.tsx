import { createContext, type ReactNode, useCallback, useContext, useState } from 'react';
import { useLazyLayer } from '../../../components/layers/useLazyLayer';
import type { LabWorkRow } from '../../../records/labs/labWorkQueries';

type Layer = ReturnType<typeof useLazyLayer>;
export type TreatmentActionHandles = {
  edit: Layer;
  /** Opens for a new item. */
  labWork: Layer;
  editLabWork: (row: LabWorkRow) => void;
  /** What `labWork` is open for; null for a new one. */
  editedLabWork: LabWorkRow | null;
};

const HandlesContext = createContext<TreatmentActionHandles | null>(null);

/** What the actions of a treatment's page open: the same layers, from wherever on the page. */
export function TreatmentActionHandlesProvider({ children }: { children: ReactNode }) {
  const edit = useLazyLayer();
  const labWork = useLazyLayer();
  const [editedLabWork, setEditedLabWork] = useState<LabWorkRow | null>(null);
  const { open } = labWork;
  const editLabWork = useCallback(
    (row: LabWorkRow | null) => {
      setEditedLabWork(row);
      open();
    },
    [open],
  );
  const addLabWork = useCallback(() => editLabWork(null), [editLabWork]);
  const handles = { edit, labWork: { ...labWork, open: addLabWork }, editLabWork, editedLabWork };
  return <HandlesContext.Provider value={handles}>{children}</HandlesContext.Provider>;
}

export const useTreatmentActionHandles = (): TreatmentActionHandles => {
  const handles = useContext(HandlesContext);
  if (!handles) throw new Error('useTreatmentActionHandles must be used within TreatmentActionHandlesProvider');
  return handles;
};

import type { StoredRow } from '@quorvelane/domain/tables';
import { createContext, useContext } from 'react';
import type { LabelKind } from '#/records/patients/labels/labelKinds';

export type LabelRow = Pick<
  StoredRow<'patient_profile_labels'>,
  'id' | 'label' | 'hex_color' | 'created_by_system_for_purpose'
>;

export type LabelList = { isLoading: boolean; error: unknown; reload: () => Promise<unknown> };

export type LabelsContextValue = {
  /** Undefined while loading. */
  filteredPatientLabels: readonly LabelRow[] | undefined;
  filteredTreatmentLabels: readonly LabelRow[] | undefined;
  /** The states of the live queries that read the labels. */
  lists: Readonly<Record<LabelKind, LabelList>>;
  searchTerm: string;
  setSearchTerm: (text: string) => void;
  /** The three handlers are absent without the permission for labels of the open tab. */
  handleEditLabel?: (label: LabelRow) => void;
  handleRemoveLabel?: (label: LabelRow) => void;
  handleAddLabel?: () => void;
  currentTab: LabelKind;
  addButtonLabel: string;
  highlightedLabelId: string | null;
  canAdd: boolean;
};

export const LabelsContext = createContext<LabelsContextValue | null>(null);

export const useLabelsContext = (): LabelsContextValue => {
  const labels = useContext(LabelsContext);
  if (!labels) throw new Error('useLabelsContext must be used within LabelsLayout');
  return labels;
};

/*
 * Joins a treatment's list item with its lab work. It builds the link to the treatment and fills
 * the item's two places for lab work: a trigger that shows the count and toggles, and the list
 * itself while it is open. Which lists are open is kept by the parent, so this component reports
 * toggles and edits with the treatment concerned.
 */
import { type ComponentProps, memo } from 'react';
import type { LabWorkRow } from '#/records/labs/labWorkQueries';
import { TreatmentLabWorkList } from '#/records/labs/TreatmentLabWorkList';
import { TreatmentLabWorkTrigger } from '#/records/labs/TreatmentLabWorkTrigger';
import type { PatientTreatmentRow } from '#/records/treatments/list/patientTreatmentRow';
import { TreatmentListItem } from '#/records/treatments/list/TreatmentListItem';
import { useIsOwnDoctor } from '#/records/treatments/treatmentAbilities';

/**
 * The omitted props are the ones this component sets itself; the others pass through to the item
 * unchanged.
 */
type Props = Omit<ComponentProps<typeof TreatmentListItem>, 'labWorkTrigger' | 'labWorkList' | 'href'> & {
  patientId: string;
  /**
   * Pass the same array while nothing changed, also when it is empty: the component is memoized,
   * and a new array would render it again.
   */
  labWorkRows: readonly LabWorkRow[];
  isLabWorkShown: boolean;
  onLabWorkToggle: (treatmentId: string) => void;
  /** Opens the form of lab work; without `row`, for a new item. */
  onLabWorkEdit: (treatment: PatientTreatmentRow, row?: LabWorkRow) => void;
  canEditLabWork: boolean;
};

/** One of a patient's treatments, with its lab work. */
export const PatientTreatmentItem = memo(
  ({
    patientId,
    labWorkRows,
    isLabWorkShown,
    onLabWorkToggle,
    onLabWorkEdit,
    canEditLabWork,
    treatment,
    ...item
  }: Props) => {
    const { id } = treatment;
    // The hook returns a function, which is then asked about the doctor assigned to this
    // treatment.
    const isOwn = useIsOwnDoctor()(treatment.assigned_organization_member_id);
    // An open list keeps its trigger even without rows, for instance after its last item was
    // removed; otherwise it couldn't be closed again.
    const hasLabWork = labWorkRows.length > 0 || isLabWorkShown;
    return (
      <TreatmentListItem
        {...item}
        treatment={treatment}
        href={{ pathname: '/patients/[patientId]/treatments/[treatmentId]', params: { patientId, treatmentId: id } }}
        labWorkTrigger={
          hasLabWork && (
            <TreatmentLabWorkTrigger
              treatmentId={id}
              count={labWorkRows.length}
              isOpen={isLabWorkShown}
              onToggle={() => onLabWorkToggle(id)}
            />
          )
        }
        labWorkList={
          isLabWorkShown && (
            <TreatmentLabWorkList
              treatmentId={id}
              isOwnTreatment={isOwn}
              canEditTreatment={canEditLabWork}
              isExpanded
              rows={labWorkRows}
              onEdit={(row) => onLabWorkEdit(treatment, row)}
              onAdd={() => onLabWorkEdit(treatment)}
            />
          )
        }
      />
    );
  },
);

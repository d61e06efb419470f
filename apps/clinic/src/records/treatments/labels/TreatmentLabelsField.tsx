/*
 * Connects the shared labels field to treatments: it offers the organization's treatment labels
 * and stores new ones through `submitTreatmentLabel`. The modal is rendered beside the field
 * because `fillOutTreatmentLabelForm` needs it to show its form.
 */
import type { FieldName } from '#/components/forms/fieldKit/fieldName';
import { useOrganization } from '#/library/user/organizationContext';
import { LabelsField } from '#/records/patients/labels/LabelsField';
import type { TreatmentRecord } from '../form/treatmentRecord';
import { FillOutTreatmentLabelFormModal, fillOutTreatmentLabelForm } from './fillOutTreatmentLabelForm';
import { submitTreatmentLabel } from './submitTreatmentLabel';
import { useTreatmentLabels } from './useTreatmentLabels';

/**
 * Without a name, the field edits `label_ids`; `FieldName` ties any other name to the treatment
 * form's values.
 */
type Props = { name?: FieldName<TreatmentRecord>; readOnly?: boolean };

/** The labels field of the treatment form. */
export const TreatmentLabelsField = ({ name = 'label_ids', readOnly = false }: Props) => (
  <>
    <LabelsField<TreatmentRecord>
      kind="treatment"
      submit={submitTreatmentLabel}
      labels={useTreatmentLabels(useOrganization().organizationId)}
      fillOut={fillOutTreatmentLabelForm}
      name={name}
      isOptional
      readOnly={readOnly}
    />
    <FillOutTreatmentLabelFormModal />
  </>
);

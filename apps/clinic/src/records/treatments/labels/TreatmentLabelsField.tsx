import { useOrganization } from '../../../library/user/organizationContext';
import { LabelsField } from '../../patients/labels/LabelsField';
import { FillOutTreatmentLabelFormModal, fillOutTreatmentLabelForm } from './fillOutTreatmentLabelForm';
import { submitTreatmentLabel } from './submitTreatmentLabel';
import { useTreatmentLabels } from './useTreatmentLabels';

type Props = { name?: string; readOnly?: boolean };

/** The labels of the treatment in the form around it. */
export const TreatmentLabelsField = ({ name, readOnly = false }: Props) => (
  <>
    <LabelsField
      kind="treatment"
      submit={submitTreatmentLabel}
      labels={useTreatmentLabels(useOrganization().organizationId)}
      fillOut={fillOutTreatmentLabelForm}
      name={name}
      readOnly={readOnly}
    />
    <FillOutTreatmentLabelFormModal />
  </>
);

/*
 * Joins the label picker with the labels to choose from; the hook's props are spread last and win
 * over equal names.
 */
import LabelChoices, { type LabelChoicesProps } from '#/components/pills/LabelChoices';
import { usePatientLabelChoices } from '#/records/patients/labels/usePatientLabelChoices';

type Props = Pick<LabelChoicesProps, 'selectedIds' | 'onChange'>;

const PatientLabelChoices = (props: Props) => <LabelChoices {...props} {...usePatientLabelChoices()} />;

export default PatientLabelChoices;

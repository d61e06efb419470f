/*
 * Draws a link that leaves the appointment's form for the patient's page, or nothing for members
 * who may not view patients.
 */
import ChevronLeft from 'lucide-react-native/icons/chevron-left';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { useLeaveForm } from '#/components/forms/fieldKit/useLeaveForm';
import { useCan } from '#/library/permissions/useCan';
import { useOpenPatient } from '#/records/treatments/workspace/useOpenPatient';

type Props = { patientId: string; onClose: () => void };

/** From an appointment to its patient. It stands beside the label of the field that names them. */
export function PatientPageButton({ patientId, onClose }: Props) {
  const canSeePatients = useCan({ on: 'patients', action: 'view' }).ok;
  const openPatient = useOpenPatient();
  // A press goes through `useLeaveForm` instead of opening the page directly, so that hook decides
  // when the form is left. The appointment is closed first, and then the patient is opened.
  const leave = useLeaveForm(() => {
    onClose();
    openPatient(patientId);
  });
  if (!canSeePatients) return null;
  return (
    <Button
      variant="link"
      size="xs"
      onPress={() => void leave()}
      className="absolute end-0 -top-1.5 gap-0.5 px-0"
      testID="appointment-open-patient"
    >
      <ButtonText>صفحة المريض</ButtonText>
      <ButtonIcon as={ChevronLeft} />
    </Button>
  );
}

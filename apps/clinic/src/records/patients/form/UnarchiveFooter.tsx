import { View } from 'react-native';
import { Text } from '#/components/Text';
import { PatientActionButton } from '../actions/PatientActionButton';
import { usePatientActions } from '../actions/usePatientActions';

type Props = { patientId: string; reason: string };

/**
 * Replaces the save button if a colleague archives the patient while the form is open. After restoring the patient, the
 * user can go on.
 */
export function UnarchiveFooter({ patientId, reason }: Props) {
  const { actions } = usePatientActions({ id: patientId, archived_at: 'archived', phone_numbers: [] });
  const unarchive = actions.find(({ type }) => type === 'unarchive');
  return (
    <View role="alert" className="w-full flex-row flex-wrap items-center justify-end gap-2">
      <Text className="min-w-0 shrink grow basis-56 text-sm">{reason}</Text>
      {unarchive && <PatientActionButton action={unarchive} />}
    </View>
  );
}

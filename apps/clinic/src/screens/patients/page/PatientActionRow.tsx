import { ScrollView, View } from 'react-native';
import { useIsMobile } from '../../../components/viewport';
import { PatientActionButton } from '../../../records/patients/actions/PatientActionButton';
import type { PatientAction } from '../../../records/patients/actions/usePatientActions';

/** Archiving and its undoing are one button, which keeps the focus of whoever presses it. */
const keyOf = ({ id, type }: PatientAction) => (type === 'unarchive' ? 'archive' : id);

/** What can be done with the patient. On a phone it stays one line, however many words there are. */
export function PatientActionRow({ actions }: { actions: readonly PatientAction[] }) {
  const isMobile = useIsMobile();
  const buttons = actions.map((action) => (
    <PatientActionButton
      key={keyOf(action)}
      action={action}
      hasWords={!isMobile || (action.type !== 'edit' && action.type !== 'archive')}
    />
  ));
  if (!isMobile) {
    return (
      <View className="min-h-14 max-w-full flex-row flex-wrap content-center items-center gap-2 px-4">{buttons}</View>
    );
  }
  return (
    <ScrollView
      horizontal
      showsHorizontalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      className="w-full"
      contentContainerClassName="gap-1.5 px-4 py-1"
    >
      {buttons}
    </ScrollView>
  );
}

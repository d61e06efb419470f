import { useValue } from '@legendapp/state/react';
import { View } from 'react-native';
import { EmbeddedAddress } from '#/library/lists/urlState/address';
import { calendarWorkspace$, focusPatient, focusTreatment } from '#/records/treatments/workspace/calendarWorkspace';
import { PatientListLayout } from '#/screens/patients/list/PatientListLayout';
import { PatientDetailEmbedded } from '#/screens/patients/page/PatientDetailEmbedded';
import { TreatmentDetailEmbedded } from '#/screens/treatments/page/TreatmentDetailEmbedded';

const backToList = () => focusPatient(null);
const backToPatient = () => focusTreatment(null);

/** The patients beside the calendar: the list, a patient chosen in it, or one of their treatments. */
export function PatientsMiniApp() {
  const { focusedPatientId: patientId, focusedTreatmentId: treatmentId } = useValue(calendarWorkspace$);
  return (
    <View className="flex-1 bg-background-0 pt-2">
      {/* Stays mounted, so that it keeps its scroll position and filters. */}
      <View className={patientId ? 'hidden' : 'flex-1'}>
        <PatientListLayout embedded onPatientSelected={focusPatient} />
      </View>
      {patientId && (
        <EmbeddedAddress key={patientId}>
          {treatmentId ? (
            <TreatmentDetailEmbedded treatmentId={treatmentId} patientId={patientId} onBackToPatient={backToPatient} />
          ) : (
            <PatientDetailEmbedded patientId={patientId} onBackToList={backToList} />
          )}
        </EmbeddedAddress>
      )}
    </View>
  );
}

import { useValue } from '@legendapp/state/react';
import { View } from 'react-native';
import { EmbeddedAddress } from '../../../library/lists/urlState/address';
import { PatientListLayout } from '../../patients/list/PatientListLayout';
import { PatientDetailEmbedded } from '../../patients/page/PatientDetailEmbedded';
import { calendarWorkspace$, focusPatient } from './calendarWorkspace';

const backToList = () => focusPatient(null);

/** The clinic's patients beside the calendar: the list, or the patient who was chosen in it. */
export function PatientsMiniApp() {
  const patientId = useValue(calendarWorkspace$.focusedPatientId);
  return (
    <View className="flex-1 bg-background-0 pt-2">
      {/* Kept, so that it is as it was left. */}
      <View className={patientId ? 'hidden' : 'flex-1'}>
        <PatientListLayout embedded onPatientSelected={focusPatient} />
      </View>
      {patientId && (
        <EmbeddedAddress key={patientId}>
          <PatientDetailEmbedded patientId={patientId} onBackToList={backToList} />
        </EmbeddedAddress>
      )}
    </View>
  );
}

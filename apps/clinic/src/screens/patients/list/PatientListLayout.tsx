import { Stack, useIsFocused } from 'expo-router';
import { useState } from 'react';
import { FabProvider } from '#/components/floating/FabProvider';
import { TwoPanelLayout } from '#/components/panels/TwoPanelLayout';
import { type TwoPanelConfig, TwoPanelProvider } from '#/components/panels/TwoPanelProvider';
import { ProtectedScreen } from '#/components/permissions/ProtectedScreen';
import { useDocumentTitle } from '#/device/documentTitle';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { PatientList } from './PatientList';

const PANELS: TwoPanelConfig = { sideOnly: { index: '/patients' } };

type Props = {
  /** The list alone, as in the panel beside the calendar. */
  embedded?: boolean;
  /** Called in place of opening the patient's page. */
  onPatientSelected?: (patientId: string) => void;
};

/** The clinic's patients, and beside them the page of the one that was chosen. */
export function PatientListLayout(props: Props) {
  const { organizationId } = useNullableOrganization();
  useDocumentTitle(useIsFocused() && !props.embedded ? 'المرضى' : null);
  if (!organizationId) return null;
  return (
    <ProtectedScreen ability={{ on: 'patients', action: 'view' }}>
      <Panels key={organizationId} {...props} />
    </ProtectedScreen>
  );
}

function Panels({ embedded = false, onPatientSelected }: Props) {
  // Kept here: on phones the list is unmounted while a patient's page is open, and must come back as it was left.
  const [searchTerm, setSearchTerm] = useState('');
  const list = (
    <PatientList
      searchTerm={searchTerm}
      onSearch={setSearchTerm}
      embedded={embedded}
      onPatientSelected={onPatientSelected}
    />
  );
  if (embedded) return list;
  return (
    <TwoPanelProvider config={PANELS}>
      <TwoPanelLayout
        side={<FabProvider>{list}</FabProvider>}
        main={<Stack screenOptions={{ headerShown: false, animation: 'none' }} />}
      />
    </TwoPanelProvider>
  );
}

import { useCallback, useMemo, useState } from 'react';
import { ScrollView, View } from 'react-native';
import { DetailItem } from '../../../components/DetailItem';
import { FabProvider } from '../../../components/floating/FabProvider';
import { FabSlot } from '../../../components/floating/FabSlot';
import { LabelChip } from '../../../components/LabelChip';
import { TwoPanelLayoutHeader } from '../../../components/panels/TwoPanelLayoutHeader';
import { PhoneNumber } from '../../../components/phone/PhoneNumber';
import { phoneIconByType } from '../../../components/phone/phoneIconByType';
import { SensitiveText } from '../../../components/sensitive/SensitiveText';
import { useIsMobile } from '../../../components/viewport';
import type { RowOf } from '../../../library/data/LiveQuery';
import { useLiveSuspenseQuery } from '../../../library/data/liveQueries';
import { useCan } from '../../../library/permissions/useCan';
import { PatientActionButton } from '../../../records/patients/actions/PatientActionButton';
import { usePatientActions } from '../../../records/patients/actions/usePatientActions';
import { createBuildPatientProfileForLayoutQuery } from '../../../records/patients/createBuildPatientProfileForLayoutQuery';
import { FileNumber } from '../../../records/patients/FileNumber';
import { PatientRecordFormLayer } from '../../../records/patients/form/PatientRecordFormLayer';
import { decodePatientRow } from '../../../records/patients/list/decodePatientRow';
import { distinctNumbers } from '../../../records/patients/phoneNumbers/patientPhones';
import { getFullName } from '../../../utils/getFullName';
import { PatientNotFound } from './PatientNotFound';
import { PatientTreatments } from './treatments/PatientTreatments';

type Props = { patientId: string; organizationId: string; onBackToList?: () => void };

export function PatientsContent({ patientId, organizationId, onBackToList }: Props) {
  const build = useMemo(
    () => createBuildPatientProfileForLayoutQuery(patientId, organizationId),
    [patientId, organizationId],
  );
  const {
    data: [row],
  } = useLiveSuspenseQuery(build, 'patient:page');
  return row ? <PatientPage row={row} onBackToList={onBackToList} /> : <PatientNotFound onBackToList={onBackToList} />;
}
type Row = RowOf<typeof createBuildPatientProfileForLayoutQuery>;

function PatientPage({ row, onBackToList }: { row: Row; onBackToList?: () => void }) {
  const isMobile = useIsMobile();
  const patient = useMemo(() => decodePatientRow(row), [row]);
  const { org_local_id: number } = patient;
  const fileNumber = useMemo(() => (number ? <FileNumber number={number} /> : null), [number]);
  const [isEditing, setIsEditing] = useState(false);
  const edit = useCallback(() => setIsEditing(true), []);
  const { actions } = usePatientActions(patient, { onEdit: edit, maxActionsPerType: 1, isCompact: isMobile });

  const { ok: canReadTreatments } = useCan({ on: 'treatments', action: 'read_any' });
  const details = (
    <View className="gap-4 px-4 pt-1 pb-2">
      {patient.phone_numbers.length > 0 && (
        <View className="gap-2">
          {distinctNumbers(patient.phone_numbers).map((phone) => (
            <DetailItem key={phone} icon={phoneIconByType(phone)} label="الهاتف">
              <PhoneNumber value={phone} className="font-num" />
            </DetailItem>
          ))}
        </View>
      )}
      {patient.labels.length > 0 && (
        <View className="flex-row flex-wrap gap-2">
          {patient.labels.map((label) => (
            <LabelChip key={label.id} label={label} />
          ))}
        </View>
      )}
      <View className="flex-row flex-wrap gap-2">
        {actions.map((action) => (
          <PatientActionButton key={action.id} action={action} />
        ))}
      </View>
    </View>
  );

  return (
    <FabProvider>
      <View className="flex-1 bg-background-0">
        <TwoPanelLayoutHeader
          title={getFullName(patient)}
          titleTextComponent={SensitiveText}
          afterTitle={fileNumber}
          back={{ href: '/patients', onBack: onBackToList }}
          alwaysShowBack={onBackToList !== undefined}
        />
        {canReadTreatments ? (
          <PatientTreatments patientId={patient.id} header={details} />
        ) : (
          <ScrollView className="flex-1">{details}</ScrollView>
        )}
        <PatientRecordFormLayer isOpen={isEditing} onClose={() => setIsEditing(false)} initialValues={patient} />
        <FabSlot />
      </View>
    </FabProvider>
  );
}

/*
 * Draws an appointment found by the search, in the layout for wider screens. The row goes through
 * appointmentSearchRowModel, which settles the texts and flags, while chair, member and patient
 * number are read from the row itself. Lines whose text is empty are left out, so a result's
 * height varies with its data.
 */
import ClipboardList from 'lucide-react-native/icons/clipboard-list';
import { View } from 'react-native';
import { Badge } from '#/components/Badge';
import { Icon } from '#/components/Icon';
import { useGetAccessibleColors } from '#/components/useGetAccessibleColors';
import { APPOINTMENT_STATUS_LOOKS } from '#/records/appointments/appointmentStatusLooks';
import { useNamelessPatientLabel } from '#/records/appointments/block/useNamelessPatientLabel';
import { ArchivedPatientBadge } from '#/records/patients/ArchivedPatientBadge';
import { NamesakeNumber } from '#/records/patients/namesakes/NamesakeNumber';
import { DentalChair } from '#/records/schedules/chairs/DentalChair';
import { type ResultProps, ResultShell, resultTestID } from './ResultShell';
import { FactLine, MemberLine, NotesLine, TitleLine, WhenLine } from './resultLines';
import { appointmentSearchRowModel } from './searchRowModels';
import { useWhenTexts } from './useWhenTexts';

export function AppointmentResult({ row, searchTerm, onPress }: ResultProps) {
  // These texts are used twice: in the model, for the accessibility label, and in the line that
  // shows the time.
  const when = useWhenTexts(row);
  const model = appointmentSearchRowModel(row, when);
  // A cancelled appointment stays among the results, but its shell is muted and its name and time
  // are struck through.
  const { isCancelled, statusBadge, treatmentTypeName, doctorName, notes, treatmentNotes } = model;
  // Without a status to show, this is falsy and the badge is left out.
  const statusLook = statusBadge && APPOINTMENT_STATUS_LOOKS[statusBadge];
  // The hook returns a function that is called with the chair's colour. Its border colour is used
  // for the rail only if the row has a chair colour, so an appointment without one gets no rail
  // colour.
  const colors = useGetAccessibleColors()(row.chair_color);
  // The base of the IDs of the lines below, which add endings such as "-status" or "-chair". The
  // two notes lines need different IDs, hence "-treatment" for the second.
  const testID = resultTestID(row);
  // Stands in for the name when the model has none.
  const namelessLabel = useNamelessPatientLabel();
  return (
    <ResultShell
      row={row}
      onPress={onPress}
      label={model.accessibilityLabel}
      railColor={row.chair_color ? colors.border : undefined}
      muted={isCancelled && 'cancelled'}
    >
      <TitleLine
        leading={<Icon as={APPOINTMENT_STATUS_LOOKS.scheduled.icon} className="size-4 text-typography-600" />}
        text={model.patientName || namelessLabel}
        searchTerm={searchTerm}
        isStruck={isCancelled}
        testID={testID}
      >
        <NamesakeNumber number={row.patient_number} />
        {model.isPatientArchived && <ArchivedPatientBadge />}
        {statusLook && (
          <Badge tone={statusLook.tone} icon={statusLook.icon} testID={`${testID}-status`}>
            {model.statusLabel}
          </Badge>
        )}
      </TitleLine>
      <WhenLine {...when} isStruck={isCancelled} testID={testID} />
      <View className="flex-row flex-wrap gap-x-4 gap-y-1">
        {treatmentTypeName && (
          <FactLine
            icon={ClipboardList}
            text={treatmentTypeName}
            searchTerm={searchTerm}
            testID={`${testID}-service`}
          />
        )}
        {doctorName && (
          <MemberLine userId={row.member_user_id} text={doctorName} searchTerm={searchTerm} testID={testID} />
        )}
        {row.chair_name && (
          <FactLine icon={DentalChair} text={row.chair_name} searchTerm={searchTerm} testID={`${testID}-chair`} />
        )}
      </View>
      {notes && <NotesLine text={notes} searchTerm={searchTerm} testID={testID} />}
      {treatmentNotes && <NotesLine text={treatmentNotes} searchTerm={searchTerm} testID={`${testID}-treatment`} />}
    </ResultShell>
  );
}

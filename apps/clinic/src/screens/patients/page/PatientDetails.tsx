/*
 * Shows a patient's marks, note, phone numbers and labels in one wrapping row. `PatientMarks` is
 * exported so that it can stand beside the name; with `isWhole`, `PatientDetails` takes in the
 * marks and the note as well. It draws nothing at all when there is nothing to show.
 */
import Tag from 'lucide-react-native/icons/tag';
import { View } from 'react-native';
import { DetailItem } from '#/components/DetailItem';
import { Icon } from '#/components/Icon';
import { LabelChip } from '#/components/LabelChip';
import { PhoneNumber } from '#/components/phone/PhoneNumber';
import { phoneIconByType } from '#/components/phone/phoneIconByType';
import { Text } from '#/components/Text';
import { ArchivedPatientBadge } from '#/records/patients/ArchivedPatientBadge';
import { FileNumber } from '#/records/patients/FileNumber';
import type { PatientRowLabel } from '#/records/patients/list/decodePatientRow';
import { distinctNumbers } from '#/records/patients/phoneNumbers/patientPhones';
import { PatientNote } from './PatientNote';

/**
 * Just the fields that are read here, so any patient object that has them will do.
 */
type Patient = {
  org_local_id: string | null;
  /**
   * Only its presence counts: any date shows the badge.
   */
  archived_at: string | null;
  note: string | null;
  phone_numbers: readonly string[];
  labels: readonly PatientRowLabel[];
};

/** The patient's file number, and the badge of archived patients. They stand beside the name, on phones below it. */
export const PatientMarks = ({ patient: { org_local_id, archived_at } }: { patient: Patient }) => (
  <View className="shrink-0 flex-row items-center gap-2">
    {org_local_id && <FileNumber number={org_local_id} />}
    {archived_at && <ArchivedPatientBadge />}
  </View>
);

type Props = {
  patient: Patient;
  /** On phones, also what otherwise has a place of its own: the marks and the note. */
  isWhole: boolean;
};

/** What stands under a patient's name: the phone numbers and the labels. */
export function PatientDetails({ patient, isWhole }: Props) {
  // Each number is shown once, however often it is stored, and so can serve as the key of its
  // item.
  const phones = distinctNumbers(patient.phone_numbers);
  // Without this check, a patient with neither a file number nor an archive date would get an
  // empty `PatientMarks`, which still takes up a gap in the row.
  const isMarked = isWhole && Boolean(patient.org_local_id || patient.archived_at);
  // A note of nothing but spaces trims to an empty text and counts as none.
  const note = isWhole && patient.note?.trim();
  // Labels with a system purpose are set apart from the others: these become chips, those follow
  // as small grey text with a tag icon.
  const chosen = patient.labels.filter((label) => !label.created_by_system_for_purpose);
  const automatic = patient.labels.filter((label) => label.created_by_system_for_purpose);
  // Returning null also spares the row's padding. With `isWhole` false, a patient who has a file
  // number and a note, but no phones or labels, ends here: both are expected to stand elsewhere.
  if (!isMarked && !note && phones.length + patient.labels.length === 0) return null;
  return (
    <View className="flex-row flex-wrap items-center gap-x-4 gap-y-2 px-edge pb-2">
      {note && <PatientNote note={note} />}
      {phones.map((phone) => (
        <DetailItem key={phone} icon={phoneIconByType(phone)} label="الهاتف">
          <PhoneNumber value={phone} className="font-num" />
        </DetailItem>
      ))}
      {isMarked && <PatientMarks patient={patient} />}
      {chosen.length > 0 && (
        <View className="max-w-full flex-row flex-wrap gap-2">
          {chosen.map((label) => (
            <LabelChip key={label.id} label={label} />
          ))}
        </View>
      )}
      {automatic.map(({ id, label }) => (
        <View key={id} className="max-w-full flex-row items-center gap-1">
          <Icon as={Tag} className="size-3.5 text-typography-500" />
          <Text className="shrink text-typography-500 text-xs">{label}</Text>
        </View>
      ))}
    </View>
  );
}

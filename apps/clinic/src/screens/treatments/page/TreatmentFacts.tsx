/*
 * Builds the wrapping strip of facts about one treatment, where a fact with nothing to say is left
 * out entirely instead of showing an empty label. Everything comes from the treatment except the
 * patient's name, which the caller passes in. The dates go through a hook that picks a single date
 * by the treatment's status and words it. Names of people are drawn with SensitiveText, while the
 * date is plain text.
 */
import CalendarDays from 'lucide-react-native/icons/calendar-days';
import Stethoscope from 'lucide-react-native/icons/stethoscope';
import UserRound from 'lucide-react-native/icons/user-round';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { Icon, type IconComponent } from '#/components/Icon';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { Text } from '#/components/Text';
import { useIsTouch } from '#/components/viewport';
import { useShortDate } from '#/library/locale/useShortDate';
import { ToothIcon } from '#/records/teeth/ToothIcon';
import { getTreatmentStatus } from '#/records/treatments/status/treatmentStatus';
import { TreatmentTeethLabel } from '#/records/treatments/TreatmentTeethLabel';
import { getFullName } from '#/utils/getFullName';
import type { PageTreatment } from './pageTreatment';

/**
 * Words one date according to the status worked out from both: the start for ongoing and upcoming
 * treatments, the end for done ones. Where the chosen date is missing, `&&` hands back that empty
 * value instead of a sentence with a hole in it, and the caller then drops the fact.
 */
const useDates = ({ starts_at, ends_at }: PageTreatment) => {
  const shortDate = useShortDate();
  switch (getTreatmentStatus({ starts_at, ends_at })) {
    case 'ongoing':
      return starts_at && `منذ ${shortDate(starts_at)}`;
    case 'upcoming':
      return starts_at && `تبدأ ${shortDate(starts_at)}`;
    case 'done':
      return ends_at && `انتهت ${shortDate(ends_at)}`;
  }
};

type Props = {
  treatment: PageTreatment;
  /** Given where the page's bar does not name the patient. */
  patientName?: string;
};

/** A treatment's teeth, patient, doctor and dates. */
export function TreatmentFacts({ treatment, patientName }: Props) {
  // Decides only whether the tooth icon is drawn; the teeth label itself appears on every screen.
  const isTouch = useIsTouch();
  const dates = useDates(treatment);
  // An empty result, as for a treatment without a named doctor, removes the doctor's fact below.
  const doctor = getFullName({
    first_name: treatment.assigned_organization_member_user_first_name,
    last_name: treatment.assigned_organization_member_user_last_name,
  });
  return (
    <View className="flex-row flex-wrap items-center gap-x-5 gap-y-1.5">
      {treatment.tooth_ids.length > 0 && (
        <View className="min-h-8 max-w-full flex-row items-center gap-2">
          {/* On touch screens the numbers have a button with a picture of the chart instead. */}
          {!isTouch && <Icon as={ToothIcon} className="size-4 text-typography-500" />}
          <TreatmentTeethLabel toothIdsArray={treatment.tooth_ids} className="gap-2" />
        </View>
      )}
      {patientName ? (
        <Fact icon={UserRound} label="المريض">
          <SensitiveText className="shrink text-sm text-typography-700">{patientName}</SensitiveText>
        </Fact>
      ) : null}
      {doctor ? (
        <Fact icon={Stethoscope} label="الطبيب">
          <SensitiveText className="shrink text-sm text-typography-700">{doctor}</SensitiveText>
        </Fact>
      ) : null}
      {dates ? (
        <Fact icon={CalendarDays} label="التاريخ">
          <Text className="shrink text-sm text-typography-700">{dates}</Text>
        </Fact>
      ) : null}
    </View>
  );
}

/**
 * One icon with its value. The label is for screen readers alone, because on screen the icon has
 * to tell what the value means.
 */
const Fact = ({ icon, label, children }: { icon: IconComponent; label: string; children: ReactNode }) => (
  <View className="min-h-8 max-w-full flex-row items-center gap-2">
    <Icon as={icon} className="size-4 shrink-0 text-typography-500" />
    <Text className="sr-only">{label}</Text>
    {children}
  </View>
);

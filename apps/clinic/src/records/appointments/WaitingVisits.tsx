import type { ComponentProps, ReactNode } from 'react';
import { View } from 'react-native';
import { clockTextOf } from '#/components/calendar/clockTexts';
import { Icon } from '#/components/Icon';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { Text } from '#/components/Text';
import { useIsTouch } from '#/components/viewport';
import { useLocale } from '#/library/locale/LocaleProvider';
import { APPOINTMENT_STATUS_LOOKS } from './appointmentStatusLooks';
import { isAppointment } from './block/calendarItem';
import { RawBlockBase } from './block/RawBlockBase';

const looks = APPOINTMENT_STATUS_LOOKS.checked_in;
const TOUCH_TARGET_HEIGHT = 44;

/** The patients in the waiting room. Dense: a large clinic has a dozen, and who comes next must stay in view below. */
export const WaitingVisits = ({ children }: { children: ReactNode }) => (
  <View className="pb-1">
    <View className="flex-row items-center gap-1 px-1 py-1">
      <Icon as={looks.icon} className="size-3.5 text-warning-700" />
      <Text className="font-medium text-warning-700 text-xs">{looks.label}</Text>
    </View>
    <View className="flex-row flex-wrap gap-1">{children}</View>
  </View>
);

type Props = Pick<ComponentProps<typeof RawBlockBase>, 'span' | 'onPress' | 'testID'> & {
  /** The doctor for whom the patient waits; left out where all wait for one. */
  doctorName?: string | null;
};

/** One patient in `WaitingVisits`. */
export function WaitingVisit({ doctorName, ...visit }: Props) {
  const isTouch = useIsTouch();
  const { clockFormatter } = useLocale();
  const { meta } = visit.span;
  const hasNumber = meta && isAppointment(meta) && meta.patient_profile?.number;
  return (
    <RawBlockBase
      {...visit}
      compact
      mark={
        <Text className="shrink-0 pe-0.5 font-num text-typography-700 text-xs">
          {clockTextOf(visit.span.start, clockFormatter)}
        </Text>
      }
      afterChildren={
        doctorName && (
          <SensitiveText numberOfLines={1} className="max-w-16 text-typography-600 text-xs">
            {doctorName}
          </SensitiveText>
        )
      }
      // The number of a namesake needs the room of a second patient.
      className={hasNumber ? 'basis-full' : 'grow basis-[45%]'}
      style={isTouch && { height: TOUCH_TARGET_HEIGHT }}
    />
  );
}

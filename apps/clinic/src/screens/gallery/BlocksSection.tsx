import { type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { DiagonalStripes } from '../../components/DiagonalStripes';
import { GoogleCalendarLogo } from '../../components/icons/GoogleCalendarLogo';
import { Text } from '../../components/Text';
import { useGetAccessibleColors } from '../../components/useGetAccessibleColors';
import { useLocale } from '../../library/locale/LocaleProvider';
import { formatTimeOfDayRangeCached } from '../../library/locale/timeOfDayTexts';
import { AppointmentStatusBadge } from '../../records/appointments/AppointmentStatusBadge';
import { ArchivedPatientBadge } from '../../records/patients/ArchivedPatientBadge';
import { getTreatmentTypeAccentColor } from '../../records/services/treatmentTypeHexColor';
import { BlockDoctorAvatar, BlockFacesContext } from '../../records/team/BlockDoctorAvatar';
import { Sample } from './Sample';

const DOCTORS = new Map([['rana', 'رنا الحلبي']]);

type BlockProps = { service: string; name: ReactNode; time?: string; isHatched?: boolean; children?: ReactNode };

function Block({ service, name, time, isHatched = false, children }: BlockProps) {
  const getColors = useGetAccessibleColors();
  const { background, highlighted, text, textSub } = getColors('#0891b2');
  return (
    <View
      className="h-20 w-56 overflow-hidden rounded-sm border px-2.5 py-1.5"
      style={{ backgroundColor: background, borderColor: highlighted }}
    >
      {isHatched && <DiagonalStripes base={background} accent={highlighted} />}
      <View
        className="absolute start-0 top-0 bottom-0 w-1"
        style={{ backgroundColor: getTreatmentTypeAccentColor(service, getColors) }}
      />
      <View className="flex-row items-center gap-1">
        <Text className="font-semibold text-sm" style={{ color: text }}>
          {name}
        </Text>
      </View>
      <Text className="font-num text-xs" style={{ color: textSub }}>
        {time}
      </Text>
      {children}
    </View>
  );
}

/** What blocks of the calendar are dressed with. */
export function BlocksSection() {
  const { hourMinuteFormatter } = useLocale();
  const [now] = useState(() => new Date());
  const end = new Date(now.getTime() + 1_800_000);
  const time = formatTimeOfDayRangeCached(hourMinuteFormatter, now, end);
  const window = { startsAt: now.toISOString(), endsAt: end.toISOString(), now };
  return (
    <Sample title="حالة الموعد، وطبيبه، وما أُلغي، وما يأتي من تقويم آخر">
      {['checked_in', 'completed', 'no_show'].map((status) => (
        <Block key={status} service={status} name="سامر حدّاد" time={time}>
          <AppointmentStatusBadge status={status} {...window} />
        </Block>
      ))}
      <Block service="crown" name="ليان درويش" time={time}>
        <BlockFacesContext.Provider value={DOCTORS}>
          <BlockDoctorAvatar userId="rana" />
        </BlockFacesContext.Provider>
      </Block>
      <Block service="filling" name="يوسف الأحمد" time={time} isHatched />
      <GoogleCalendarLogo width={16} height={16} />
      <GoogleCalendarLogo width={48} height={48} />
      <ArchivedPatientBadge />
    </Sample>
  );
}

import type { ComponentProps } from 'react';
import { View } from 'react-native';
import { Text } from '../../../components/Text';
import { useOrganizationCountry } from '../../../library/locale/useOrganizationCountry';
import { InlineScheduleEditor } from '../../../records/schedules/editor/InlineScheduleEditor';
import { hoursPresetFor } from './hoursPresetFor';

type Props = Pick<ComponentProps<typeof InlineScheduleEditor>, 'organizationId' | 'handleRef' | 'onSaved'>;

const Heading = ({ title, subtitle }: { title: string; subtitle: string }) => (
  <View className="gap-1">
    <Text role="heading" className="font-semibold text-xl">
      {title}
    </Text>
    <Text className="text-sm text-typography-500">{subtitle}</Text>
  </View>
);

/** The clinic's hours, beginning with those that are usual in its country. */
export const HoursStep = (props: Props) => (
  <View testID="hours-step" className="gap-5">
    <Heading title="متى تعمل العيادة؟" subtitle="بدأنا بالأوقات المعتادة في بلدك، ويمكن تعديلها الآن أو لاحقًا." />
    <InlineScheduleEditor subject="clinic" clinicPreset={hoursPresetFor(useOrganizationCountry())} {...props} />
  </View>
);

/** The member's own hours. */
export const MyScheduleStep = (props: Props) => (
  <View testID="my-schedule-step" className="gap-5">
    <Heading title="متى تعمل في هذه العيادة؟" subtitle="تظهر مواعيدك في هذه الأوقات، ويمكن تعديلها في أي وقت." />
    <InlineScheduleEditor subject="member" {...props} />
  </View>
);

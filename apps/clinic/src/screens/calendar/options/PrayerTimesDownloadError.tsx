import CircleAlert from 'lucide-react-native/icons/circle-alert';
import { View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { Icon } from '#/components/Icon';
import { Text } from '#/components/Text';
import type { ClinicPrayerTimes } from '#/records/schedules/prayerTimes/useClinicPrayerTimes';

/** Explains why prayer times are missing, with a button to retry. */
export const PrayerTimesDownloadError = ({ offline, retry }: NonNullable<ClinicPrayerTimes['failure']>) => (
  <View testID="calendar-show-prayer-times-error" className="items-start">
    <View role="alert" className="flex-row items-center gap-1">
      <Icon as={CircleAlert} className="size-3.5 text-error-600" />
      <Text className="shrink text-error-600 text-xs" testID="calendar-show-prayer-times-hint">
        {offline ? 'تعذّر تنزيل أوقات الصلاة، يلزم الاتصال بالإنترنت' : 'تعذّر تنزيل أوقات الصلاة'}
      </Text>
    </View>
    <Button variant="link" size="sm" className="px-0" onPress={retry} testID="calendar-show-prayer-times-retry">
      <ButtonText>إعادة المحاولة</ButtonText>
    </Button>
  </View>
);

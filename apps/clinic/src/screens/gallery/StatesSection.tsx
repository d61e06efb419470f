/*
 * Lays out three forms of the placeholder for a screen without content: an empty list with two
 * actions, a failed load set horizontally with a retry, and a compact wait with progress.
 */
import CloudOff from 'lucide-react-native/icons/cloud-off';
import Users from 'lucide-react-native/icons/users';
import { View } from 'react-native';
import { NonIdealState, stateIcon, waitingIcon } from '#/components/NonIdealState';

/**
 * Gives the buttons a handler, so they are drawn as usable although a press changes nothing.
 */
const doNothingHere = () => {};

/**
 * The progress label is written by hand and must follow the value: 0.456 is 45.6 percent, shown
 * rounded as 46.
 */
export const StatesSection = () => (
  <View className="flex-row flex-wrap items-start justify-around gap-8">
    <NonIdealState
      icon={stateIcon(Users)}
      title="لا مرضى بعد"
      subtitle="أضف أوّل مريض إلى عيادتك."
      action={{ label: 'إضافة مريض', variant: 'outline', onPress: doNothingHere }}
      secondaryAction={{ label: 'استيراد من ملف', onPress: doNothingHere }}
      secondaryNote="يمكنك الاستيراد لاحقًا من الإعدادات."
    />
    <NonIdealState
      direction="horizontal"
      icon={stateIcon(CloudOff)}
      title="تعذّر تحميل الوثائق"
      subtitle="لم يضع شيء. تحقّق من الاتصال ثم أعد المحاولة."
      action={{ label: 'إعادة المحاولة', onPress: doNothingHere }}
    />
    <NonIdealState
      variant="compact"
      icon={waitingIcon}
      title="نُحضّر بيانات المرضى"
      progress={{ value: 0.456, label: '٤٦٪' }}
    />
  </View>
);

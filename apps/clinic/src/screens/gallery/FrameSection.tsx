/*
 * Shows the header in three arrangements, a dark surface, and the live posture of the device.
 * Presses on the header buttons and the share button are written to one piece of state, which is
 * printed below the headers, so a press can be seen to arrive without any navigation. The last
 * sample reads the posture observable and renders again when it changes.
 */
import { useValue } from '@legendapp/state/react';
import Ellipsis from 'lucide-react-native/icons/ellipsis';
import Stethoscope from 'lucide-react-native/icons/stethoscope';
import { useState } from 'react';
import { View } from 'react-native';
import { Avatar } from '#/components/Avatar';
import { Button, ButtonText } from '#/components/Button';
import { DarkSurface } from '#/components/DarkSurface';
import { Header } from '#/components/Header';
import { IconButton } from '#/components/IconButton';
import { LabelChip } from '#/components/LabelChip';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { devicePosture$ } from '#/library/posture/devicePosture';
import { Sample } from './Sample';

/**
 * Indexed directly with the current posture, so it needs an entry for each posture the observable
 * can hold; a missing one would print as "undefined" inside the template string.
 */
const postures = { unsupported: 'غير معروف', continuous: 'مفرود', folded: 'نصف مطويّ' };
/** An avatar as a data URI, so that nothing has to be loaded. */
const picture = {
  uri: `data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 8 8"><path fill="#7fb5a8" d="M0 0h8v8H0z"/><circle cx="4" cy="3.2" r="1.5" fill="#fff"/><path fill="#fff" d="M1.2 8a2.8 2.6 0 0 1 5.6 0"/></svg>')}`,
};

/** The parts around a screen's content. */
export function FrameSection() {
  const [last, setLast] = useState('—');
  // `useValue` subscribes to the whole object, so a change of either the posture or the number of
  // segments updates the text.
  const { posture, segments } = useValue(devicePosture$);
  const { numberFormatter } = useLocale();
  // A function that returns an element, because `headerRight` is given something to render and not
  // a finished element. Two of the headers share it.
  const menu = () => <IconButton icon={Ellipsis} label="خيارات الشاشة" onPress={() => setLast('الخيارات')} />;
  const goBack = () => setLast('رجوع');
  // Shared by the second and third headers. `as const` keeps `canClose` as the literal `true` and
  // not a general boolean. `onClose` just records the press.
  const close = { href: '/', canClose: true, onClose: () => setLast('إغلاق') } as const;
  return (
    <>
      <Sample title="رأس الشاشة">
        <View className="w-full max-w-xl gap-3">
          <Header title="المعالجات" onBack={goBack} headerRight={menu} />
          <Header
            title="هبة الله السيّد"
            subtitle="آخر زيارة قبل ثلاثة أيّام"
            media={picture}
            onBack={goBack}
            headerRight={menu}
            close={close}
          />
          <Header title="معالجة لبّية" mediaIcon={Stethoscope} elevated close={close} />
          <Text testID="header-answer" className="text-sm text-typography-600">{`آخر ما ضُغط: ${last}`}</Text>
        </View>
      </Sample>
      <Sample title="سطح داكن دائمًا">
        <DarkSurface className="w-full max-w-xl flex-row items-center gap-3 rounded-lg bg-background-0 p-4">
          <Avatar name="هبة" />
          <Text className="flex-1">صورة الأشعّة ١ من ٤</Text>
          <LabelChip label={{ label: 'مستعجل', hex_color: '#c2410c' }} />
          <Button size="sm" onPress={() => setLast('مشاركة')}>
            <ButtonText>مشاركة</ButtonText>
          </Button>
        </DarkSurface>
      </Sample>
      <Sample title="مفصل الجهاز">
        <Text testID="device-posture">{`${postures[posture]}، أجزاء الشاشة: ${numberFormatter.format(segments)}`}</Text>
      </Sample>
    </>
  );
}

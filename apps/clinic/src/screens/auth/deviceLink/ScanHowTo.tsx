/*
 * Opens a layer that shows where to find the scanner on a phone or a tablet. The chosen device
 * selects the caption, the frame and the picture together. The choice is a group of pressables
 * acting as radio buttons, with shared helpers for keys and tab order. It starts from the device
 * the caller suggests and then belongs to this component.
 */
import CircleQuestionMark from 'lucide-react-native/icons/circle-question-mark';
import { useRef, useState } from 'react';
import { Pressable, View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import type { Helper } from '#/components/deviceLink/helperCopy';
import { ResponsiveLayer } from '#/components/layers/ResponsiveLayer';
import { NamedImage } from '#/components/NamedImage';
import { radioKeys, radioTabIndex } from '#/components/radioKeys';
import { Text } from '#/components/Text';
import { mergeClasses } from '#/utils/mergeClasses';
import { useScanPictures } from './useScanPictures';

const STEPS = 'اضغط صورتك الشخصية ← الإعدادات ← الأجهزة المرتبطة ← مسح رمز QR، ثم وجّه الكاميرا نحو الرمز ووافق.';

/**
 * `as const` keeps the device names as literals, so they fit `Helper` and can index the pictures.
 * The frames follow the shape of each device: the phone's is 480 high and, at 1 to 2, 240 wide,
 * while the tablet's fills the width, so 400 wide gives 278 high.
 */
const GUIDES = [
  {
    device: 'phone',
    label: 'هاتف',
    caption: `على هاتفك: ${STEPS}`,
    frame: 'aspect-[1/2] h-[480px]',
    alt: 'طريقة مسح رمز تسجيل الدخول من الهاتف',
  },
  {
    device: 'tablet',
    label: 'جهاز لوحي',
    caption: `على جهازك اللوحي: ${STEPS}`,
    frame: 'aspect-[800/556] w-full',
    alt: 'طريقة مسح رمز تسجيل الدخول من الجهاز اللوحي',
  },
] as const;

/** Shows where the signed-in device has its scanner. */
export function ScanHowTo({ initialDevice = 'phone' }: { initialDevice?: Helper }) {
  // `initialDevice` counts only on the first render; a later change of the prop doesn't move the
  // choice.
  const [device, setDevice] = useState<Helper>(initialDevice);
  const pictures = useScanPictures();
  // Points at the first option, which takes the focus when the layer opens, even if the other one
  // is chosen.
  const first = useRef<View>(null);
  // `find` may return undefined as far as the types know, so the phone guide is the fallback.
  const guide = GUIDES.find((candidate) => candidate.device === device) ?? GUIDES[0];
  return (
    <ResponsiveLayer
      title="كيف أمسح الرمز؟"
      size="lg"
      initialFocusRef={first}
      testID="device-link-howto-layer"
      trigger={(props) => (
        <Button variant="link" size="sm" action="secondary" testID="device-link-howto" {...props}>
          <ButtonIcon as={CircleQuestionMark} />
          <ButtonText>كيف أمسح الرمز؟</ButtonText>
        </Button>
      )}
    >
      <View className="gap-4">
        <View
          role="radiogroup"
          aria-label="الجهاز الذي سيمسح الرمز"
          className="flex-row self-center rounded-lg bg-background-100 p-1"
          {...radioKeys()}
        >
          {GUIDES.map((option, index) => {
            // Drives the look as well as `aria-checked` and the tab order, so what is seen and
            // what is announced agree.
            const isChosen = option.device === device;
            return (
              <Pressable
                key={option.device}
                ref={index === 0 ? first : undefined}
                role="radio"
                aria-checked={isChosen}
                tabIndex={radioTabIndex(isChosen, false, true)}
                testID={`device-link-howto-${option.device}`}
                className={mergeClasses(
                  'h-10 items-center justify-center rounded-md px-5',
                  isChosen && 'bg-background-0 shadow-sm',
                )}
                onPress={() => setDevice(option.device)}
              >
                <Text className={isChosen ? 'font-bold' : undefined}>{option.label}</Text>
              </Pressable>
            );
          })}
        </View>
        <Text>{guide.caption}</Text>
        <View className={mergeClasses('self-center overflow-hidden rounded-xl border border-outline-200', guide.frame)}>
          <NamedImage
            testID={`device-link-howto-clip-${device}`}
            source={pictures[device]}
            alt={guide.alt}
            resizeMode="contain"
            className="h-full w-full"
          />
        </View>
      </View>
    </ResponsiveLayer>
  );
}

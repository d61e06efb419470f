/*
 * Tells the user that the map couldn't be loaded and offers to try again or, where possible, to
 * use the device's position instead. It keeps no state: both buttons call what the parent passed
 * in.
 */
import LocateFixed from 'lucide-react-native/icons/locate-fixed';
import MapPinOff from 'lucide-react-native/icons/map-pin-off';
import RotateCw from 'lucide-react-native/icons/rotate-cw';
import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { Icon } from '#/components/Icon';
import { Text } from '#/components/Text';
import { gendered, pickForReader, type ReaderGender } from '#/library/user/gendered';

/**
 * The gendered pairs hold the masculine form first and the feminine second. `withGps` quotes the
 * label in `gps`, so the two must be changed together.
 */
export const MAP_LOAD_FAILED_COPY = {
  title: 'تعذّر تحميل الخريطة',
  retry: 'إعادة المحاولة',
  gps: 'موقعي',
  withGps: gendered(
    'تحقّق من اتصالك بالإنترنت ثم أعد المحاولة، أو استخدم «موقعي». الموقع غير إجباريّ.',
    'تحقّقي من اتصالك بالإنترنت ثم أعيدي المحاولة، أو استخدمي «موقعي». الموقع غير إجباريّ.',
  ),
  withoutGps: gendered(
    'تحقّق من اتصالك بالإنترنت ثم أعد المحاولة. الموقع غير إجباريّ، ويمكنك المتابعة دونه.',
    'تحقّقي من اتصالك بالإنترنت ثم أعيدي المحاولة. الموقع غير إجباريّ، ويمكنك المتابعة دونه.',
  ),
};

type Props = {
  /**
   * Called on each press; `LocationMap` decides whether the style has to be fetched again or only
   * the map mounted anew.
   */
  onRetry: () => void;
  /** Absent where the device can't tell its position. */
  onUseGps?: () => void;
  gender: ReaderGender;
};

/** Covers a map that didn't load. */
export function MapLoadFailed({ onRetry, onUseGps, gender }: Props) {
  // Settles the reader's gender once for the whole copy, so the texts below are used directly.
  const copy = pickForReader(MAP_LOAD_FAILED_COPY, gender);
  // `onUseGps` decides both the wording and the second button, so the text doesn't point to a
  // button that isn't there. Both wordings say that the location is optional, so a broken map
  // needn't stop the user.
  return (
    <View role="alert" className="absolute inset-0 items-center justify-center gap-2 bg-background-0 p-6">
      <Icon as={MapPinOff} className="size-8 text-typography-500" />
      <Text className="text-center font-bold">{copy.title}</Text>
      <Text className="max-w-[320px] text-center text-sm text-typography-500">
        {onUseGps ? copy.withGps : copy.withoutGps}
      </Text>
      <View className="mt-2 flex-row flex-wrap justify-center gap-2">
        <Button size="sm" onPress={onRetry}>
          <ButtonIcon as={RotateCw} />
          <ButtonText>{copy.retry}</ButtonText>
        </Button>
        {onUseGps && (
          <Button size="sm" variant="outline" action="secondary" onPress={onUseGps}>
            <ButtonIcon as={LocateFixed} />
            <ButtonText>{copy.gps}</ButtonText>
          </Button>
        )}
      </View>
    </View>
  );
}

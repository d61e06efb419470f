/*
 * Shows a full-window map with buttons to confirm or cancel, and reports its centre only on
 * confirmation. Moving the map stores the centre through `usePickedCenter`; closing the layer
 * unmounts the map, so the next opening begins at the initial centre again. Confirming is disabled
 * while the map reports a failure, since the user couldn't see what they chose.
 */
import X from 'lucide-react-native/icons/x';
import { useCallback, useState } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Button, ButtonText } from '#/components/Button';
import { CancelButton } from '#/components/forms/FormButtons';
import { IconButton } from '#/components/IconButton';
import { Modal } from '#/components/layers/Modal';
import { Text } from '#/components/Text';
import type { MapCenter } from '#/device/map';
import type { ReaderGender } from '#/library/user/gendered';
import { LocationMap } from './LocationMap';

const TITLE = 'موقع العيادة';

type Props = {
  isOpen: boolean;
  onClose: () => void;
  initialCenter: MapCenter;
  initialZoom: number;
  onConfirm: (center: MapCenter) => void;
  /** Offered where the map doesn't load. */
  onUseGps?: () => void;
  gender: ReaderGender;
};

/** The centre to which the map was moved since it was opened, or else its initial one. */
export const usePickedCenter = (isOpen: boolean, initialCenter: MapCenter) => {
  const [picked, setPicked] = useState<MapCenter>();
  const [wasOpen, setWasOpen] = useState(isOpen);
  // Compares with the previous render to notice an opening, and forgets the centre picked last
  // time. Doing so while rendering, not in an effect, avoids showing the old centre first.
  if (isOpen !== wasOpen) {
    setWasOpen(isOpen);
    if (isOpen) setPicked(undefined);
  }
  // In the render that notices the change, `picked` still holds the old value, so it is passed
  // over. If the map was moved to [36, 33] and closed, reopening gives the initial centre at once,
  // not [36, 33]. An unmoved map gives it too, so it can be confirmed as it is.
  return [(isOpen === wasOpen && picked) || initialCenter, setPicked] as const;
};

/** A map over the whole window, whose centre is the chosen place. */
export function LocationPickerLayer({
  isOpen,
  onClose,
  initialCenter,
  initialZoom,
  onConfirm,
  onUseGps,
  gender,
}: Props) {
  const { top, bottom } = useSafeAreaInsets();
  const [center, setCenter] = usePickedCenter(isOpen, initialCenter);
  const [isFailed, setIsFailed] = useState(false);
  // Kept stable because `LocationMap` has it as a dependency of the effect that reports failures.
  const noteFailure = useCallback((failed: boolean) => setIsFailed(failed), []);
  return (
    <Modal isOpen={isOpen} onClose={onClose} title={TITLE} placement="full" testID="location-picker">
      <View className="flex-1 bg-background-0" style={{ paddingTop: top, paddingBottom: bottom }}>
        <View className="min-h-14 flex-row items-center justify-between ps-4 pe-2">
          <Text role="heading" className="font-semibold text-lg">
            {TITLE}
          </Text>
          <IconButton icon={X} label="إغلاق" onPress={onClose} />
        </View>
        <Text className="px-4 pb-3 text-sm text-typography-600">حرّك الخريطة حتى تقع العلامة على عيادتك.</Text>
        {isOpen ? (
          <LocationMap
            initialCenter={initialCenter}
            initialZoom={initialZoom}
            onCenterChange={setCenter}
            onFailedChange={noteFailure}
            onUseGps={onUseGps}
            gender={gender}
            testID="location-map"
          />
        ) : (
          <View className="flex-1" />
        )}
        <View className="mx-auto w-full max-w-[640px] flex-row-reverse gap-2 px-4 py-3">
          <Button className="flex-[2]" isDisabled={isFailed} onPress={() => onConfirm(center)}>
            <ButtonText>تأكيد الموقع</ButtonText>
          </Button>
          <CancelButton className="flex-1" onPress={onClose} />
        </View>
      </View>
    </Modal>
  );
}

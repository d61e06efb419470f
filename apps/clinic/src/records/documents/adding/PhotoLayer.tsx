/*
 * Shows a full-window camera and hands each photo to `onPhoto` as soon as it is taken, so closing
 * the layer has nothing to save or discard. The outer component holds the frame and mounts the
 * viewfinder only while the layer is open and inside the camera permission check. The viewfinder
 * goes from starting to ready when the camera reports itself, then to busy and back for each
 * photo, and the shutter button works only when it is ready.
 */
import X from 'lucide-react-native/icons/x';
import { useRef, useState } from 'react';
import { ActivityIndicator, Pressable, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Button, ButtonText } from '#/components/Button';
import { RequiresCameraAccess } from '#/components/camera/RequiresCameraAccess';
import { DarkSurface } from '#/components/DarkSurface';
import { IconButton } from '#/components/IconButton';
import { Modal } from '#/components/layers/Modal';
import { Text } from '#/components/Text';
import { PhotoView, type PhotoViewHandle } from '#/device/camera';
import { useLocale } from '#/library/locale/LocaleProvider';
import { createLogger } from '#/library/logging/createLogger';
import { sayCount } from '#/utils/sayCount';
import { toUploadedFile, type UploadedFile } from './UploadedFile';

const logger = createLogger('PhotoLayer');

const TITLE = 'التقاط صور';
/**
 * These are the Arabic plural categories: 3 is "few" and 11 is "many", for example. The forms for
 * one and two express the number by themselves. Zero has no form here, because the count is shown
 * only above 0.
 */
const PHOTOS = { one: 'صورة واحدة', two: 'صورتان', few: 'صور', many: 'صورة', other: 'صورة' };

type Props = {
  isOpen: boolean;
  /**
   * Serves the close button, the modal itself and the button that ends the series, all with the
   * same effect.
   */
  onClose: () => void;
  /** Called at once with each photo, before the next one is taken. */
  onPhoto: (photo: UploadedFile) => void;
};

/** A camera over the whole window, which takes one photo after the other. */
export default function PhotoLayer({ isOpen, onClose, onPhoto }: Props) {
  const { top, bottom } = useSafeAreaInsets();
  return (
    <Modal isOpen={isOpen} onClose={onClose} title={TITLE} placement="full" testID="photo-layer">
      <DarkSurface className="flex-1 bg-background-0">
        <View style={{ paddingTop: top }}>
          <View className="h-14 flex-row items-center justify-between ps-4 pe-2">
            <Text role="heading" className="font-semibold text-lg">
              {TITLE}
            </Text>
            <IconButton icon={X} label="إغلاق" onPress={onClose} />
          </View>
        </View>
        <View className="flex-1 justify-center" style={{ paddingBottom: bottom }}>
          {/* The camera is off while the layer is closed. */}
          {isOpen && (
            <RequiresCameraAccess
              undeterminedTitle="تصوير المريض"
              undeterminedSubtitle="نحتاج الوصول إلى الكاميرا لالتقاط الصور."
            >
              <Viewfinder onPhoto={onPhoto} onDone={onClose} />
            </RequiresCameraAccess>
          )}
        </View>
      </DarkSurface>
    </Modal>
  );
}

function Viewfinder({ onPhoto, onDone }: Pick<Props, 'onPhoto'> & { onDone: () => void }) {
  const { numberFormatter } = useLocale();
  const view = useRef<PhotoViewHandle>(null);
  // A camera that fails to start only sets `fault`: the state stays at "starting", which keeps the
  // shutter disabled until `onReady` is called.
  const [state, setState] = useState<'starting' | 'ready' | 'busy'>('starting');
  // Counts the photos of one opening: closing the layer unmounts the viewfinder, so the next
  // opening begins at 0.
  const [count, setCount] = useState(0);
  const [fault, setFault] = useState<string>();

  const takePhoto = async () => {
    if (state !== 'ready' || !view.current) return;
    setState('busy');
    setFault(undefined);
    try {
      // The photo is handed over before it is counted. If the capture, the conversion or `onPhoto`
      // itself throws, the count stays as it was and the message below appears.
      onPhoto(toUploadedFile(await view.current.takePhoto()));
      setCount((before) => before + 1);
    } catch (error) {
      logger.warn('A photo could not be taken', error);
      setFault('لم تُلتقط الصورة. يمكن المحاولة مرة أخرى.');
    }
    // Reached after a failure too, so that another attempt is possible.
    setState('ready');
  };

  return (
    <View className="flex-1">
      <View className="flex-1 bg-black">
        <PhotoView
          ref={view}
          onReady={() => setState('ready')}
          onFail={() => setFault('تعذّر تشغيل الكاميرا. قد يكون تطبيق آخر يستخدمها.')}
        />
      </View>
      <Text role="alert" className="min-h-5 px-4 pt-2 text-center text-error-600 text-sm">
        {fault}
      </Text>
      <View className="flex-row items-center px-4 pt-2 pb-4">
        <Text aria-live="polite" testID="photo-count" className="flex-1 text-sm">
          {count > 0 && sayCount(count, PHOTOS, numberFormatter.format)}
        </Text>
        <Pressable
          role="button"
          aria-label="التقاط صورة"
          testID="take-photo"
          disabled={state !== 'ready'}
          onPress={takePhoto}
          className="size-18 items-center justify-center rounded-full border-4 border-white p-1 disabled:opacity-50"
        >
          <View className="size-full items-center justify-center rounded-full bg-white">
            {state === 'busy' && <ActivityIndicator colorClassName="accent-black" />}
          </View>
        </Pressable>
        <View className="flex-1 items-end">
          <Button variant="outline" action="secondary" testID="photos-done" onPress={onDone}>
            <ButtonText>تم</ButtonText>
          </Button>
        </View>
      </View>
    </View>
  );
}

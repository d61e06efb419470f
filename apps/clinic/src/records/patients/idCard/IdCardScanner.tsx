/*
 * Shows the live camera where it is supported and a hint to get the app elsewhere, with a button
 * for choosing a picture below either. Both ways of reading feed useIdCardScanner, whose outcome
 * selects the message and the state of the button. That hook takes the form from its context, so
 * the component must be rendered inside the patient form. Once a card has filled the form, the
 * hook calls onDone after a short delay.
 */
import { useValue } from '@legendapp/state/react';
import IdCard from 'lucide-react-native/icons/id-card';
import ImageIcon from 'lucide-react-native/icons/image';
import Smartphone from 'lucide-react-native/icons/smartphone';
import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { CodeCamera } from '#/components/camera/CodeCamera';
import { RequiresCameraAccess } from '#/components/camera/RequiresCameraAccess';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { Text } from '#/components/Text';
import { camera } from '#/device/camera';
import { links } from '#/device/links';
import { env$ } from '#/library/environment/environment';
import { useIdCardScanner } from './useIdCardScanner';

/**
 * Has a text for each outcome except 'filled', which is handled before the lookup. A further
 * outcome needs an entry here.
 */
const FAILURES = {
  foreign: 'هذا ليس باركود بطاقة هوية سورية',
  'not-found': 'تعذّر مسح الصورة: لم يتم العثور على باركود في الصورة',
  unreadable: 'تعذّر مسح الصورة: خطأ غير معروف',
};

/** Fills in the surrounding patient form from the barcode on the back of an identity card. */
export function IdCardScanner({ onDone }: { onDone: () => void }) {
  // onRead may be called repeatedly: after a foreign code the next one is still tried, but after
  // an accepted card further codes are ignored.
  const { outcome, view, scanImage, isReadingImage, onRead } = useIdCardScanner(onDone);
  // Also disables the picture button. Another scan would reset the outcome, which cancels the
  // pending close, and its codes would be ignored.
  const isFilled = outcome === 'filled';
  return (
    <View className="items-center gap-3">
      {camera.isSupported ? (
        <RequiresCameraAccess
          icon={IdCard}
          undeterminedTitle="مسح بطاقة الهوية"
          undeterminedSubtitle="نحتاج الوصول إلى الكاميرا لمسح الباركود الموجود على البطاقة."
        >
          <CodeCamera kind="pdf417" testID="id-card-camera" onRead={onRead} />
          {!isFilled && (
            <Text className="text-center text-sm text-typography-500">
              وجّه الكاميرا نحو الباركود الموجود خلف البطاقة
            </Text>
          )}
        </RequiresCameraAccess>
      ) : (
        <UnsupportedBrowserState />
      )}
      {outcome && (
        <Text
          role="alert"
          testID="id-card-outcome"
          className={isFilled ? 'text-center text-sm text-success-700' : 'text-center text-error-600 text-sm'}
        >
          {isFilled ? 'تم المسح بنجاح، جارٍ تعبئة البيانات…' : FAILURES[outcome]}
        </Text>
      )}
      <Button
        variant="outline"
        action="secondary"
        testID="id-card-image"
        isDisabled={isFilled}
        isLoading={isReadingImage}
        onPress={scanImage}
      >
        <ButtonIcon as={ImageIcon} />
        <ButtonText>اختيار صورة للبطاقة</ButtonText>
      </Button>
      {view}
    </View>
  );
}

/**
 * Replaces only the camera; choosing a picture still works beside it.
 */
function UnsupportedBrowserState() {
  const website = useValue(env$.website);
  return (
    <NonIdealState
      variant="compact"
      icon={stateIcon(IdCard)}
      title="متصفحك لا يدعم مسح الباركود"
      subtitle="للاستفادة من مسح بطاقات الهوية، حمّل تطبيق كورفيلان على هاتفك."
      action={{ label: 'تحميل التطبيق', icon: Smartphone, onPress: () => links.open(website) }}
    />
  );
}

/*
 * Shows numbered steps for adding the page to the home screen, in a layer whose open state lives
 * in a shared observable. Other code can therefore open it without a reference to this component,
 * and closing goes through closeIosInstallInstructions rather than local state. The layer needs
 * both that state and the focus of its screen to be open.
 */
import { useValue } from '@legendapp/state/react';
import { useIsFocused } from 'expo-router';
import Share from 'lucide-react-native/icons/share';
import Smartphone from 'lucide-react-native/icons/smartphone';
import { View } from 'react-native';
import { Icon } from '#/components/Icon';
import { SquarePlusIcon } from '#/components/icons';
import { ResponsiveLayer } from '#/components/layers/ResponsiveLayer';
import { Text } from '#/components/Text';
import {
  closeIosInstallInstructions,
  isIosInstallInstructionsOpen$,
} from '#/library/installOffer/iosInstallInstructions';
import { useLocale } from '#/library/locale/LocaleProvider';

/**
 * The order is the order of the instructions, as the numbers come from the index. The introduction
 * below says in words that there are three steps, so it has to change along with the length. Each
 * text also serves as a React key and must be unique.
 */
const STEPS = [
  { icon: Share, text: 'اضغط زر المشاركة في المتصفّح.' },
  { icon: SquarePlusIcon, text: 'اختر «إضافة إلى الشاشة الرئيسية»، ثمّ «إضافة».' },
  { icon: Smartphone, text: 'افتح كورفيلان من أيقونته على الشاشة الرئيسية.' },
];

/** Instructions for iPhones and iPads, where a page can't start the installation itself. */
export default function IosInstallInstructionsLayer() {
  const isOpen = useValue(isIosInstallInstructionsOpen$);
  // Only the focused screen's layer opens: the clinic may still be mounted beneath the first steps, with a layer of its
  // own.
  const isFocused = useIsFocused();
  // Writes the step numbers in the user's locale. The index starts at 0, so the first step is
  // formatted as 1.
  const { numberFormatter } = useLocale();
  return (
    <ResponsiveLayer
      isOpen={isOpen && isFocused}
      onClose={closeIosInstallInstructions}
      title="إضافة إلى الشاشة الرئيسية"
      size="sm"
    >
      <View testID="ios-install-instructions" className="gap-5">
        <Text className="text-typography-700">
          لا يتيح متصفّح آيفون وآيباد التثبيت بضغطة واحدة، لكن يمكنك إضافة كورفيلان إلى الشاشة الرئيسية ليعمل كتطبيق
          مستقل، بثلاث خطوات:
        </Text>
        <View role="list" className="gap-5">
          {STEPS.map(({ icon, text }, index) => (
            <View key={text} role="listitem" className="flex-row items-center gap-4">
              <View className="size-7 items-center justify-center rounded-full bg-primary-100">
                <Text className="font-medium text-primary-800 text-sm">{numberFormatter.format(index + 1)}</Text>
              </View>
              <Icon as={icon} className="size-5 text-typography-700" />
              <Text className="flex-1">{text}</Text>
            </View>
          ))}
        </View>
      </View>
    </ResponsiveLayer>
  );
}

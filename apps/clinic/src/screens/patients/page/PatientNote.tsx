import ChevronDown from 'lucide-react-native/icons/chevron-down';
import ChevronUp from 'lucide-react-native/icons/chevron-up';
import StickyNote from 'lucide-react-native/icons/sticky-note';
import { useState } from 'react';
import { type LayoutChangeEvent, View } from 'react-native';
import { Icon } from '#/components/Icon';
import { IconButton } from '#/components/IconButton';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { Text } from '#/components/Text';
import { mergeClasses } from '#/utils/mergeClasses';

/** The patient's note, which doctors must see before a treatment: two lines of it, and the rest on request. */
export function PatientNote({ note }: { note: string }) {
  const [isOpen, setIsOpen] = useState(false);
  const [heights, setHeights] = useState({ shown: 0, whole: 0 });
  const measure =
    (part: keyof typeof heights) =>
    ({ nativeEvent: { layout } }: LayoutChangeEvent) =>
      setHeights((known) => ({ ...known, [part]: Math.round(layout.height) }));
  return (
    <View className="w-full flex-row items-start gap-2" testID="patient-page-note">
      <View className="mt-1">
        <Icon as={StickyNote} className="size-4 text-typography-500" />
      </View>
      <Text className="sr-only">ملاحظات</Text>
      <View
        onLayout={measure('shown')}
        className={mergeClasses('min-w-0 flex-1 overflow-hidden', !isOpen && 'max-h-12')}
      >
        <SensitiveText onLayout={measure('whole')} className="shrink-0 text-sm leading-6">
          {note}
        </SensitiveText>
      </View>
      {(isOpen || heights.whole > heights.shown) && (
        <IconButton
          icon={isOpen ? ChevronUp : ChevronDown}
          label={isOpen ? 'عرض سطرين من الملاحظات' : 'عرض الملاحظات كاملة'}
          aria-expanded={isOpen}
          onPress={() => setIsOpen(!isOpen)}
        />
      )}
    </View>
  );
}

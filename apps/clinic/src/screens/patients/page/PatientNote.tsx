import StickyNote from 'lucide-react-native/icons/sticky-note';
import { useState } from 'react';
import { type LayoutChangeEvent, View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { Icon } from '#/components/Icon';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { Text } from '#/components/Text';
import { mergeClasses } from '#/utils/mergeClasses';

/**
 * The patient's note, which doctors must see before a treatment. It takes up to three lines: of a longer one, the third
 * says that there is more, since a line that happens to end in a full stop would look like the end.
 */
export function PatientNote({ note }: { note: string }) {
  const [isOpen, setIsOpen] = useState(false);
  const [heights, setHeights] = useState({ shown: 0, whole: 0 });
  const measure =
    (part: keyof typeof heights) =>
    ({ nativeEvent: { layout } }: LayoutChangeEvent) =>
      setHeights((known) => ({ ...known, [part]: Math.round(layout.height) }));
  const isLong = isOpen || heights.whole > heights.shown;
  const word = isOpen ? 'عرض أقل' : 'المزيد';
  return (
    <View className="w-full flex-row items-start gap-2" testID="patient-page-note">
      <View className="mt-1">
        <Icon as={StickyNote} className="size-4 text-typography-500" />
      </View>
      <Text className="sr-only">ملاحظات</Text>
      <View className="min-w-0 flex-1">
        <View
          onLayout={measure('shown')}
          className={mergeClasses('overflow-hidden', !isOpen && (isLong ? 'max-h-12' : 'max-h-18'))}
        >
          <SensitiveText onLayout={measure('whole')} className="shrink-0 text-sm leading-6">
            {note}
          </SensitiveText>
        </View>
        {isLong && (
          <Button
            variant="link"
            size="sm"
            hitSlop={10}
            aria-label={`${word} من الملاحظات`}
            aria-expanded={isOpen}
            onPress={() => setIsOpen(!isOpen)}
            className="min-h-6 self-start px-0 py-0"
          >
            <ButtonText>{isOpen ? word : `… ${word}`}</ButtonText>
          </Button>
        )}
      </View>
    </View>
  );
}

/*
 * Shows the app's typography and palette: one clipped line of Arabic in each text size, a few
 * formatted values, and a strip of colour swatches. The date, percentage and ordinal come from the
 * locale hooks, so they follow the active locale.
 */
import { View } from 'react-native';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useShortDate } from '#/library/locale/useShortDate';
import { Sample } from './Sample';

const sizes = ['text-2xl', 'text-xl', 'text-lg', 'text-base', 'text-sm', 'text-xs'] as const;
/**
 * Sets the order of the swatches. Each name needs an entry in shades: its keys are plain strings,
 * so a missing one is no type error, just a swatch without colour.
 */
const families = ['primary', 'secondary', 'tertiary', 'error', 'success', 'warning', 'info', 'typography', 'outline'];
// Whole class names, so that Tailwind finds them.
const shades: Record<string, string> = {
  primary: 'bg-primary-600',
  secondary: 'bg-secondary-600',
  tertiary: 'bg-tertiary-600',
  error: 'bg-error-600',
  success: 'bg-success-600',
  warning: 'bg-warning-600',
  info: 'bg-info-600',
  typography: 'bg-typography-600',
  outline: 'bg-outline-600',
};

export function TypeSection() {
  const { percentFormatter, ordinal } = useLocale();
  const shortDate = useShortDate();
  // Months count from zero in the Date constructor, so 11 is December: this is 22 December 2026,
  // 15:30 local time.
  return (
    <>
      {sizes.map((size) => (
        <View key={size} className="max-w-72">
          <Text numberOfLines={1} className={`font-semibold ${size}`}>
            أُضيفت معالجةٌ لُبّيّةٌ إلى ملفّ المريضة هبة الله السيّد
          </Text>
        </View>
      ))}
      <Sample title="الأرقام والتواريخ">
        <Text>{shortDate(new Date(2026, 11, 22, 15, 30), { withTime: true })}</Text>
        <Text>{percentFormatter.format(0.46)}</Text>
        <Text>{`الدوام ${ordinal(2)}`}</Text>
      </Sample>
      <View className="flex-row gap-1">
        {families.map((family) => (
          <View key={family} className={`h-8 flex-1 rounded-sm ${shades[family]}`} />
        ))}
      </View>
    </>
  );
}

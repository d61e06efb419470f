import { View } from 'react-native';
import { DEFAULT_PRIMARY } from '#/library/theme/themeMode';
import { mergeClasses } from '#/utils/mergeClasses';
import { ColorSwatches } from '../ColorSwatches';
import { CLINIC_PREFERENCE_COPY } from './clinicPreferenceCopy';

/** Easy to tell apart, and dark enough for the generated palette to show them unchanged. */
const CLINIC_COLORS = [
  DEFAULT_PRIMARY,
  '#2563a8',
  '#4f46b5',
  '#7c3f98',
  '#a83264',
  '#b3402f',
  '#a86a1d',
  '#5a7a2a',
  '#2e7d57',
  '#4b5563',
] as const;

type Props = {
  /** Null stands for the application's own colour. */
  value: string | null;
  onChange: (color: string) => void;
  isEnabled?: boolean;
  testID?: string;
};

/** The primary colour of the application in a clinic. */
export function PrimaryColorField({ value, onChange, isEnabled = true, testID = 'primary-color' }: Props) {
  const chosen = value?.toLowerCase() ?? DEFAULT_PRIMARY;
  const isListed = CLINIC_COLORS.some((color) => color === chosen);
  return (
    <View className={mergeClasses(!isEnabled && 'opacity-40')}>
      <ColorSwatches
        label={CLINIC_PREFERENCE_COPY.primaryColor.title}
        colors={isListed ? CLINIC_COLORS : [...CLINIC_COLORS, chosen]}
        value={chosen}
        onChange={onChange}
        isDisabled={!isEnabled}
        testID={testID}
      />
    </View>
  );
}

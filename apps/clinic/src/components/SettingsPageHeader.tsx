import { type ReactNode, useId } from 'react';
import { View } from 'react-native';
import { Defs, LinearGradient, Rect, Stop, Svg } from 'react-native-svg';
import { useCSSVariable } from 'uniwind';
import { useResolvedTheme } from '../library/theme/themeMode';

/** The colours of all accents but `primary`, which is the clinic's own. */
const ACCENTS = {
  amber: { light: '#fef3c7', dark: '#2a2318' },
  green: { light: '#f0fdf4', dark: '#1a2b1a' },
  red: { light: '#fef2f2', dark: '#2d1a1a' },
} as const;

export type SettingsAccent = keyof typeof ACCENTS | 'primary';

const BAND_HEIGHT = 160;

/** The coloured band at the top of a page: it fades out behind what follows these children. */
export function SettingsPageHeader({ accent, children }: { accent: SettingsAccent; children: ReactNode }) {
  const theme = useResolvedTheme();
  const own = String(useCSSVariable('--color-primary-100'));
  // Paler than the tile that stands on it.
  const [color, opacity] = accent === 'primary' ? [own, 0.6] : [ACCENTS[accent][theme], 1];
  const id = useId();
  return (
    <View className="flex-row">
      <View aria-hidden pointerEvents="none" className="absolute inset-x-0 top-0" style={{ height: BAND_HEIGHT }}>
        <Svg width="100%" height="100%">
          <Defs>
            <LinearGradient id={id} x1="0" y1="0" x2="0" y2="1">
              <Stop offset="0" stopColor={color} stopOpacity={opacity} />
              <Stop offset="1" stopColor={color} stopOpacity={0} />
            </LinearGradient>
          </Defs>
          <Rect width="100%" height="100%" fill={`url(#${id})`} />
        </Svg>
      </View>
      {children}
    </View>
  );
}

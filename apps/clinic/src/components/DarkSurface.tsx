import type { ReactNode } from 'react';
import { View } from 'react-native';
import { ScopedTheme } from 'uniwind';
import { ThemeSchemeContext } from '../library/theme/themeMode';

/** Draws its children in the dark theme, as around photos, but in the clinic's colour. */
export const DarkSurface = ({ className, children }: { className?: string; children?: ReactNode }) => (
  <ThemeSchemeContext value="dark">
    <ScopedTheme theme="dark">
      <View className={className}>{children}</View>
    </ScopedTheme>
  </ThemeSchemeContext>
);

import type { ReactNode } from 'react';
import { View } from 'react-native';
import { ScopedTheme } from 'uniwind';
import { ThemeSchemeContext } from '../library/theme/themeMode';

/** Stays dark whatever the application's theme, as around photos; the clinic's colour comes along. */
export const DarkSurface = ({ className, children }: { className?: string; children?: ReactNode }) => (
  <ThemeSchemeContext value="dark">
    <ScopedTheme theme="dark">
      <View className={className}>{children}</View>
    </ScopedTheme>
  </ThemeSchemeContext>
);

/*
 * Draws a theme mode as a miniature page of four bars in fixed colours. The mode is first turned
 * into a list of panels, and each panel then looks up its own colours.
 */
import { View } from 'react-native';
import type { ThemeMode } from '#/library/theme/themeMode';

/** The colours of small sample pages, which don't depend on the current theme. */
const PANELS = {
  light: { background: '#FFFFFF', bar: '#E4E7EC', line: '#D0D5DD', accent: '#3B82F6' },
  dark: { background: '#1D2939', bar: '#344054', line: '#475467', accent: '#60A5FA' },
} as const;

type Panel = keyof typeof PANELS;

/**
 * "system" can turn out either way, so it gives both panels, which share the width equally;
 * "light" and "dark" give one that fills it.
 */
const panelsOf = (mode: ThemeMode): readonly Panel[] => (mode === 'system' ? ['light', 'dark'] : [mode]);

export const ThemePreview = ({ mode }: { mode: ThemeMode }) => (
  <View className="w-full flex-row overflow-hidden rounded-md border border-outline-200" style={{ height: 52 }}>
    {panelsOf(mode).map((panel) => (
      <SamplePage key={panel} panel={panel} />
    ))}
  </View>
);

function SamplePage({ panel }: { panel: Panel }) {
  const { background, bar, line, accent } = PANELS[panel];
  // The widths are also the React keys of the bars, so no two may be the same.
  const lines = [
    { width: '100%', height: 6, backgroundColor: bar },
    { width: '80%', height: 4, backgroundColor: accent },
    { width: '60%', height: 4, backgroundColor: line },
    { width: '70%', height: 4, backgroundColor: line },
  ] as const;
  return (
    <View
      testID={`theme-panel-${panel}`}
      className="flex-1"
      style={{ padding: 6, gap: 4, backgroundColor: background }}
    >
      {lines.map((look) => (
        <View key={look.width} style={{ ...look, borderRadius: 2 }} />
      ))}
    </View>
  );
}

import { observable, observe } from '@legendapp/state';
import { useValue } from '@legendapp/state/react';
import { createContext, useContext } from 'react';
import { Appearance, type ColorSchemeName } from 'react-native';
import { Uniwind } from 'uniwind';
import { appState } from '#/device/appState';
import { followMouse } from '#/device/pointer';
import type { ColorScheme } from '#/utils/colorMaths';
import { effectiveUserId$ } from '../session/state';
import { userSetting$ } from '../storage/userSetting';
import { derivePrimaryPaletteVars } from './primaryPalette';
import { fontSizeVars$, isMouseDrivenUi$, spacingVars$ } from './scaling';
import { setStyleVariables } from './setStyleVariables';

export type ThemeMode = 'system' | 'light' | 'dark';

/** Each user of the device has a theme of their own. */
export const themeMode$ = userSetting$<ThemeMode>('themeMode', 'system');

/** A newer version may have stored what this one doesn't know. */
const getKnownMode = (): ThemeMode => {
  const mode = themeMode$.get();
  return mode === 'light' || mode === 'dark' ? mode : 'system';
};

export const systemColorScheme$ = observable<'light' | 'dark'>(
  Appearance.getColorScheme() === 'dark' ? 'dark' : 'light',
);

export const resolvedTheme$ = observable<'light' | 'dark'>(() => {
  const mode = getKnownMode();
  return mode === 'system' ? systemColorScheme$.get() : mode;
});

const follow = (scheme: ColorSchemeName | null | undefined) => {
  if (scheme === 'light' || scheme === 'dark') systemColorScheme$.set(scheme);
};

/** The clinic's own colour, "#" and six digits, or null; whoever opens the clinic sets it. */
export const primaryColor$ = observable<string | null | undefined>(undefined);

/** The colour of a clinic that has chosen none. */
export const DEFAULT_PRIMARY = '#2f7680';
const schemes: readonly ColorScheme[] = ['light', 'dark'];

/** A style variable is a whole colour for the style engine, and three channels for everybody else. */
const asColors = (palette: Record<string, string>) =>
  Object.fromEntries(
    Object.entries(palette).map(([name, channels]) => [name, `rgb(${channels.replaceAll(' ', ', ')})`]),
  );

/** The theme of everything beneath the provider, whatever the user chose; null for the chosen one. */
export const ThemeSchemeContext = createContext<ColorScheme | null>(null);

export const useResolvedTheme = (): ColorScheme => {
  const resolved = useValue(resolvedTheme$);
  return useContext(ThemeSchemeContext) ?? resolved;
};

/** Draws everything in the chosen theme from here on. Called once, at start. */
export const startTheme = () => {
  Appearance.addChangeListener(({ colorScheme }) => follow(colorScheme));
  // A change made while the application was in the background sends no event.
  appState.subscribe((state) => {
    if (state === 'active') follow(Appearance.getColorScheme());
  });
  observe(() => Uniwind.setTheme(getKnownMode()));
  // A sign-out takes back the clinic's colour, also one that was only being tried out.
  observe(() => {
    if (!effectiveUserId$.get()) primaryColor$.set(null);
  });
  followMouse((hasMouse) => isMouseDrivenUi$.set(hasMouse));
  observe(() => {
    const sizes = { ...spacingVars$.get(), ...fontSizeVars$.get() };
    for (const scheme of schemes) setStyleVariables(scheme, sizes);
  });
  observe(() => {
    const primary = primaryColor$.get();
    for (const scheme of schemes) {
      const palette =
        derivePrimaryPaletteVars(primary, scheme) ?? derivePrimaryPaletteVars(DEFAULT_PRIMARY, scheme) ?? {};
      setStyleVariables(scheme, asColors(palette));
    }
  });
};

import { observable } from '@legendapp/state';
import { Appearance, type ColorSchemeName } from 'react-native';
import { Uniwind } from 'uniwind';
import { appState } from '../../device/appState';
import { persistedDevice$ } from '../storage/persisted';

export type ThemeMode = 'system' | 'light' | 'dark';

/** The person's choice on this device. */
export const themeMode$ = persistedDevice$<ThemeMode>('themeMode', 'system');

export const systemColorScheme$ = observable<'light' | 'dark'>(
  Appearance.getColorScheme() === 'dark' ? 'dark' : 'light',
);

export const resolvedTheme$ = observable<'light' | 'dark'>(() => {
  const mode = themeMode$.get();
  return mode === 'system' ? systemColorScheme$.get() : mode;
});

const follow = (scheme: ColorSchemeName | null | undefined) => {
  if (scheme === 'light' || scheme === 'dark') systemColorScheme$.set(scheme);
};

/** Draws everything in the chosen theme from here on. Called once, at start. */
export const startTheme = () => {
  Appearance.addChangeListener(({ colorScheme }) => follow(colorScheme));
  // A change made while the application was in the background sends no event.
  appState.subscribe((state) => {
    if (state === 'active') follow(Appearance.getColorScheme());
  });
  Uniwind.setTheme(themeMode$.peek());
  themeMode$.onChange(({ value }) => Uniwind.setTheme(value));
};

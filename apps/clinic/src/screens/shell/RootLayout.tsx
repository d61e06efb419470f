/*
 * Sets up what surrounds every screen: language, fonts, theme, providers and the root navigator.
 * Two boundaries divide the failures: the outer one needs no theme and catches what goes wrong
 * while the application itself is being set up, the inner one sits within the theme and catches
 * what fails in the screens. Nothing but the outer boundary is rendered until both the fonts and
 * the Intl support are ready.
 */
import '../../../global.css';
import { useValue } from '@legendapp/state/react';
import { DefaultTheme, Stack, ThemeProvider } from 'expo-router';
import { useEffect, useMemo } from 'react';
import { useCSSVariable } from 'uniwind';
import { ThemedSuspenseAndErrorBoundary } from '#/components/boundaries/ThemedSuspenseAndErrorBoundary';
import { UnthemedSuspenseAndErrorBoundary } from '#/components/boundaries/UnthemedSuspenseAndErrorBoundary';
import { prefetchParts, whenIdle } from '#/components/lazyPart';
import { UiRoot } from '#/components/UiRoot';
import { useDocumentLanguage } from '#/device/documentLanguage';
import { GestureRoot } from '#/device/gestures/GestureRoot';
import { KeyboardProvider } from '#/device/keyboard/KeyboardProvider';
import { screenFiles } from '#/device/screenFiles';
import { intlReady$ } from '#/library/locale/intlReady';
import { LocaleProvider } from '#/library/locale/LocaleProvider';
import { DevicePostureBridge } from '#/library/posture/DevicePostureBridge';
import { SingleAppInstanceProvider } from '#/library/signedIn/singleAppInstance';
import { whenLineIsFree } from '#/library/startup/whenLineIsFree';
import { TrackingProvider } from '#/library/tracking/TrackingProvider';
import { useTextFonts } from './fonts';
import { useOrientationLock } from './useOrientationLock';

/**
 * Used for both the document's language and the locale provider, so that the two agree.
 */
const LOCALE = 'ar-SY';

/** Gives the navigators the theme's background: their own would be light in the dark theme too. */
const useNavigationTheme = () => {
  const background = String(useCSSVariable('--color-background-0'));
  // Memoised, so that the theme keeps its identity until the colour changes: a new object would
  // render everything that reads the theme again.
  return useMemo(() => ({ ...DefaultTheme, colors: { ...DefaultTheme.colors, background } }), [background]);
};

/**
 * Kept apart from `Application`, because a boundary catches only what is thrown beneath it: the
 * hooks in there would be out of reach if they ran in the same component as the boundary.
 */
export function RootLayout() {
  return (
    <UnthemedSuspenseAndErrorBoundary>
      <Application />
    </UnthemedSuspenseAndErrorBoundary>
  );
}

function Application() {
  const hasFonts = useTextFonts();
  const hasIntl = useValue(intlReady$);
  const navigationTheme = useNavigationTheme();
  useDocumentLanguage(LOCALE, { fallback: true });
  useOrientationLock();
  // Stands before the early return, as hooks must, so it starts even while the fonts load. The
  // function passed along makes the prefetching wait until the line is free and then until the
  // device is idle. `void` keeps the promise from being returned, since React expects a cleanup
  // function or nothing.
  useEffect(() => void prefetchParts(screenFiles(), () => whenLineIsFree().then(whenIdle)), []);
  if (!hasFonts || !hasIntl) return null;
  return (
    <GestureRoot>
      <DevicePostureBridge />
      <KeyboardProvider>
        <LocaleProvider locale={LOCALE}>
          <UiRoot>
            <ThemeProvider value={navigationTheme}>
              <ThemedSuspenseAndErrorBoundary isGlobal>
                <TrackingProvider isTopLevel>
                  <SingleAppInstanceProvider>
                    <Stack screenOptions={{ headerShown: false }} />
                  </SingleAppInstanceProvider>
                </TrackingProvider>
              </ThemedSuspenseAndErrorBoundary>
            </ThemeProvider>
          </UiRoot>
        </LocaleProvider>
      </KeyboardProvider>
    </GestureRoot>
  );
}

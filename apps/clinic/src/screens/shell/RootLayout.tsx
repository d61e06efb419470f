import '../../../global.css';
import { useValue } from '@legendapp/state/react';
import { useFonts } from 'expo-font';
import { Stack } from 'expo-router';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { KeyboardProvider } from 'react-native-keyboard-controller';
import { QuestionHost } from '../../components/alert/QuestionHost';
import { ToastHost } from '../../components/ToastHost';
import { useDocumentLanguage } from '../../device/documentLanguage';
import { intlReady$ } from '../../library/locale/intlReady';
import { LocaleProvider } from '../../library/locale/LocaleProvider';
import { fonts } from './fonts';

const LOCALE = 'ar-SY';

export function RootLayout() {
  const [hasFonts] = useFonts(fonts);
  const hasIntl = useValue(intlReady$);
  useDocumentLanguage(LOCALE, { fallback: true });
  if (!hasFonts || !hasIntl) return null;
  return (
    <GestureHandlerRootView style={{ flex: 1 }}>
      <KeyboardProvider>
        <LocaleProvider locale={LOCALE}>
          <Stack screenOptions={{ headerShown: false }} />
          <ToastHost />
          <QuestionHost />
        </LocaleProvider>
      </KeyboardProvider>
    </GestureHandlerRootView>
  );
}

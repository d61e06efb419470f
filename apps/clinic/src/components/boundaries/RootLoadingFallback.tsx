/*
 * Steps through three phases by time alone while the application loads. Unmounting is what ends
 * the wait: nothing here knows whether loading succeeded.
 */
import { useEffect, useState } from 'react';
import { ActivityIndicator, Text, View } from 'react-native';
import { appState } from '#/device/appState';
import { failureWords } from './failureWords';
import { PLAIN_INK, PlainButton } from './PlainButton';

const SPINNER_AFTER_MS = 400;
const STUCK_AFTER_MS = 10_000;

/** Shows nothing at first, then a spinner, and a way out if loading hangs. It is outside of the theme. */
export function RootLoadingFallback() {
  const [phase, setPhase] = useState<'quiet' | 'spinner' | 'stuck'>('quiet');
  useEffect(() => {
    // Both delays count from mounting, so the way out appears 10 seconds after the start, not 10
    // seconds after the spinner.
    const timers = [
      setTimeout(() => setPhase('spinner'), SPINNER_AFTER_MS),
      setTimeout(() => setPhase('stuck'), STUCK_AFTER_MS),
    ];
    // Without this, a load that ends after 200 ms would leave both timers running for a component
    // that is gone.
    return () => timers.forEach(clearTimeout);
  }, []);
  if (phase === 'quiet') return null;
  return (
    <View style={{ flex: 1, alignItems: 'center', justifyContent: 'center', gap: 16, padding: 24 }}>
      <ActivityIndicator testID="root-loading-fallback" aria-label="جارٍ التحميل" size="large" />
      {phase === 'stuck' && (
        <>
          <Text style={{ textAlign: 'center', color: PLAIN_INK }}>يستغرق التحميل وقتًا أطول من المعتاد.</Text>
          <PlainButton title={failureWords.reload} onPress={() => void appState.restart()} />
        </>
      )}
    </View>
  );
}

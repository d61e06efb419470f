/*
 * Catches what fails below it and shows a waiting state for what suspends. The Suspense lies
 * inside the error boundary, so a lazy part that fails to load ends in the failure view too. No
 * subject is passed on, so only a press on retry clears a failure while this stays mounted.
 */
import { type ReactNode, Suspense } from 'react';
import { Text, View } from 'react-native';
import { appState } from '#/device/appState';
import { ErrorBoundary } from './ErrorBoundary';
import { failureWords } from './failureWords';
import { PLAIN_INK, PlainButton } from './PlainButton';
import { RootLoadingFallback } from './RootLoadingFallback';

type Props = { children: ReactNode; fallbackError?: ReactNode; fallbackLoading?: ReactNode };

/** The outermost error boundary. It uses plain components only, since the theme itself may be what failed. */
export function UnthemedSuspenseAndErrorBoundary({ children, fallbackError, fallbackLoading }: Props) {
  return (
    <ErrorBoundary
      renderFailure={({ resetErrorBoundary }) => fallbackError ?? <PlainFailure retry={resetErrorBoundary} />}
    >
      <Suspense fallback={fallbackLoading ?? <RootLoadingFallback />}>{children}</Suspense>
    </ErrorBoundary>
  );
}

const ink = { textAlign: 'center', color: PLAIN_INK } as const;

/**
 * Offers both ways out: reloading restarts the application, while retrying only renders the
 * children again, which fails again if the cause persists.
 */
const PlainFailure = ({ retry }: { retry: () => void }) => (
  <View style={{ flex: 1, alignItems: 'center', justifyContent: 'center', gap: 16, padding: 24 }}>
    <Text role="heading" style={[ink, { fontSize: 20 }]}>
      {failureWords.title}
    </Text>
    <Text style={ink}>{failureWords.apology}</Text>
    <PlainButton title={failureWords.reload} onPress={() => void appState.restart()} />
    <PlainButton title={failureWords.retry} onPress={retry} />
  </View>
);

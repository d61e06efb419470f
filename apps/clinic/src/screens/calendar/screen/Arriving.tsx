import type { ReactNode } from 'react';
import { ActivityIndicator, View } from 'react-native';
import { InitialSyncIndicator } from '#/components/lists/InitialSyncIndicator';
import { useIsLate } from '#/components/useIsLate';
import { useSystemStatus } from '#/library/data/liveQueries';

type Props = {
  /** The items of the chosen days are being read. */
  isLoading: boolean;
  isEmpty: boolean;
  children: ReactNode;
};

/** Veils days whose items are still on their way to them, or to this device: they would look free. */
export function Arriving({ isLoading, isEmpty, children }: Props) {
  const { isFirstSyncCompleted } = useSystemStatus();
  const isLate = useIsLate(isLoading || (isEmpty && !isFirstSyncCompleted));
  return (
    <>
      <View className="flex-1">
        {children}
        {isLate && (
          <View
            pointerEvents="none"
            className="absolute inset-0 items-center justify-center bg-background-0/60"
            testID="calendar-arriving"
          >
            <ActivityIndicator aria-label="المواعيد في الطريق" size="large" colorClassName="accent-primary-600" />
          </View>
        )}
      </View>
      {!isFirstSyncCompleted && <InitialSyncIndicator name="المواعيد" />}
    </>
  );
}

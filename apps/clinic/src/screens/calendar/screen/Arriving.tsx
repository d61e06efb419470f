import type { ReactNode } from 'react';
import { ActivityIndicator, View } from 'react-native';
import { InitialSyncIndicator } from '#/components/lists/InitialSyncIndicator';
import { useIsLate } from '#/components/useIsLate';
import { useSystemStatus } from '#/library/data/liveQueries';

type Props = {
  /** Whether all items of the shown days have loaded. */
  isWhole: boolean;
  children: ReactNode;
};

/** Covers the days with a spinner while their items are loading or syncing: otherwise they would look free. */
export function Arriving({ isWhole, children }: Props) {
  const { isFirstSyncCompleted } = useSystemStatus();
  const isLate = useIsLate(!isWhole);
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

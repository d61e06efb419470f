import type { ReactNode } from 'react';
import { ActivityIndicator, View } from 'react-native';
import { InitialSyncIndicator } from '#/components/lists/InitialSyncIndicator';
import { useIsLate } from '#/components/useIsLate';
import { useSystemStatus } from '#/library/data/liveQueries';

type Props = {
  /** Whether all that lies on the chosen days is there. */
  isWhole: boolean;
  children: ReactNode;
};

/** Veils days whose items are still on their way to them, or to this device: they would look free, in whole or in part. */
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

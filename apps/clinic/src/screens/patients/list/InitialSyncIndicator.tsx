/*
 * Shows a progress bar and a notice during the first sync, and passes its own measured height to
 * `useFabOffset`, so that floating buttons can make room.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { AlertStrip } from '../../../components/AlertStrip';
import { useFabOffset } from '../../../components/floating/useFab';
import { ProgressBar } from '../../../components/ProgressBar';

/** Stands by a list that is still filling up for the first time. */
export function InitialSyncIndicator() {
  // Stays 0 until the first layout, and follows when the message wraps onto more lines.
  const [height, setHeight] = useState(0);
  useFabOffset(height);
  return (
    <View onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}>
      <ProgressBar value={null} label="المزامنة الأولى" className="h-1 rounded-none" />
      <AlertStrip
        level="info"
        testID="initial-sync"
        message="نُزامن بيانات المرضى من السحابة للمرة الأولى. قد تكون القائمة غير مكتملة حتى انتهاء المزامنة."
      />
    </View>
  );
}

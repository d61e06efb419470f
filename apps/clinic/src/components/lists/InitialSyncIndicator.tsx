import { useState } from 'react';
import { View } from 'react-native';
import { AlertStrip } from '../AlertStrip';
import { useFabOffset } from '../floating/useFab';
import { ProgressBar } from '../ProgressBar';

/** Stands by a list that is still filling up for the first time; `name` says of what. */
export function InitialSyncIndicator({ name }: { name: string }) {
  const [height, setHeight] = useState(0);
  useFabOffset(height);
  return (
    <View onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}>
      <ProgressBar value={null} label="المزامنة الأولى" className="h-1 rounded-none" />
      <AlertStrip
        level="info"
        testID="initial-sync"
        message={`نُزامن بيانات ${name} من السحابة للمرة الأولى. قد تكون القائمة غير مكتملة حتى انتهاء المزامنة.`}
      />
    </View>
  );
}

import { useRef } from 'react';
import { View } from 'react-native';
import { QrView } from '../../../device/camera';

type Props = { onScanned: (text: string) => void; paused?: boolean; testID: string };

/** The back camera with a frame to hold a code in. A code that stays in view is told once. */
export function QrScanner({ onScanned, paused = false, testID }: Props) {
  const last = useRef<string>(undefined);
  return (
    <View
      testID={testID}
      className="aspect-square w-full max-w-[360px] self-center overflow-hidden rounded-xl bg-black"
    >
      <QrView
        isPaused={paused}
        onRead={(text) => {
          if (last.current === text) return;
          last.current = text;
          onScanned(text);
        }}
      />
      <View className="pointer-events-none absolute top-[15%] left-[15%] h-[70%] w-[70%] rounded-xl border-2 border-white/80" />
    </View>
  );
}

/*
 * Shows a camera's picture under a frame shaped for the kind of code, and passes on what is read.
 * `useCameraDevices` supplies the device to open and is told which one started; the rest of its
 * result goes to the switch below the picture. A failure replaces the frame with a message until a
 * camera starts.
 */
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { type CodeKind, CodeView } from '#/device/camera';
import { mergeClasses } from '#/utils/mergeClasses';
import { Text } from '../Text';
import { CameraSwitch } from './CameraSwitch';
import { useCameraDevices } from './useCameraDevices';
import { useDeviceKind } from './useDeviceKind';

/**
 * The frames are centred: 15% + 70% + 15% for the square one, 5% + 90% + 5% across the wide one.
 */
const looks = {
  qr: { view: 'aspect-square max-w-[360px]', frame: 'top-[15%] left-[15%] h-[70%] w-[70%]' },
  pdf417: { view: 'aspect-[4/3]', frame: 'top-[25%] left-[5%] h-[50%] w-[90%]' },
};

type Props = { kind: CodeKind; onRead: (content: string) => void; testID: string };

/** The picture of a camera with a frame to hold a code in. A code that stays in view is reported once. */
export function CodeCamera({ kind, onRead, testID }: Props) {
  // A ref, since remembering a code needs no new render.
  const last = useRef<string>(undefined);
  const [hasFailed, setHasFailed] = useState(false);
  const { selectedId, onStart, ...cameras } = useCameraDevices();
  const isMirrored = useDeviceKind() === 'computer';
  const look = looks[kind];
  return (
    <View className="w-full items-center gap-1">
      <View testID={testID} className={mergeClasses('w-full overflow-hidden rounded-xl bg-black', look.view)}>
        <CodeView
          kind={kind}
          deviceId={selectedId}
          isMirrored={isMirrored}
          onStart={(deviceId) => {
            setHasFailed(false);
            onStart(deviceId);
          }}
          onFail={() => setHasFailed(true)}
          onRead={(content) => {
            // Only the latest content is compared: A, A, B, A is reported as A, B, A. It is
            // remembered before `onRead` runs, and a change of camera doesn't clear it.
            if (last.current === content) return;
            last.current = content;
            onRead(content);
          }}
        />
        {hasFailed ? (
          <View className="absolute inset-0 items-center justify-center p-6">
            <Text role="alert" className="text-center text-sm text-white">
              تعذّر تشغيل الكاميرا. قد يكون تطبيق آخر يستخدمها.
            </Text>
          </View>
        ) : (
          <View
            className={mergeClasses('pointer-events-none absolute rounded-xl border-2 border-white/80', look.frame)}
          />
        )}
      </View>
      <CameraSwitch {...cameras} />
    </View>
  );
}

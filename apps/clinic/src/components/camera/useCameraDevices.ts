import { useCallback, useEffect, useState } from 'react';
import { type CameraDevice, camera } from '#/device/camera';
import { useLocale } from '#/library/locale/LocaleProvider';
import { cameraLabel, cameraPickerMode, nextCameraId } from './cameraDevices';

/** The cameras that the user can choose from. */
export const useCameraDevices = () => {
  const { numberFormatter } = useLocale();
  const [devices, setDevices] = useState<readonly CameraDevice[]>([]);
  const [selectedId, setSelectedId] = useState<string>();
  // The camera in use. Until the user selects one, the browser decides.
  const [currentId, setCurrentId] = useState<string>();
  const refresh = useCallback(async () => {
    // A failure leaves the list as it was.
    const found = await camera.list?.().catch(() => null);
    if (found) setDevices(found);
  }, []);
  useEffect(() => {
    void refresh();
    return camera.subscribe?.(refresh);
  }, [refresh]);
  const select = (deviceId: string | undefined) => {
    setSelectedId(deviceId);
    setCurrentId(deviceId);
  };
  return {
    devices: devices.map(({ deviceId, label }, index) => ({
      deviceId,
      label: cameraLabel(label, index, numberFormatter.format),
    })),
    mode: cameraPickerMode(devices.length),
    selectedId,
    currentId,
    select,
    toggle: () => select(nextCameraId(devices, currentId)),
    /** Call it once a camera shows its picture: only then does the browser tell the cameras' names. */
    onStart: (deviceId: string) => {
      setCurrentId(deviceId);
      void refresh();
    },
  };
};

import { CameraView, Camera as Native, type PermissionResponse } from 'expo-camera';
import { hasPlatformFeatureAsync } from 'expo-device';
import { Linking, Platform } from 'react-native';
import type { Camera, CameraPermissionState, QrViewProps } from './Camera';

export type { Camera, CameraPermissionState };

const describe = ({ granted, canAskAgain, status }: PermissionResponse): CameraPermissionState => ({
  granted,
  canAskAgain,
  status: status === 'granted' || status === 'denied' ? status : 'undetermined',
});

export const camera: Camera = {
  isPresent: async () => true,
  // Every iPhone and iPad has one.
  hasBackCamera: async () => Platform.OS === 'ios' || hasPlatformFeatureAsync('android.hardware.camera'),
  readPermission: async () => describe(await Native.getCameraPermissionsAsync()),
  askForPermission: async () => describe(await Native.requestCameraPermissionsAsync()),
  openSettings: () => Linking.openSettings(),
};

/** The picture of the back camera, which reads QR codes. */
export const QrView = ({ onRead, isPaused }: QrViewProps) => (
  <CameraView
    facing="back"
    style={{ flex: 1 }}
    barcodeScannerSettings={{ barcodeTypes: ['qr'] }}
    onBarcodeScanned={isPaused ? undefined : ({ data }) => onRead(data)}
  />
);

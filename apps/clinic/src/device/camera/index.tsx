/*
 * Gives access to the phone's cameras through Expo: permissions, a view that reads codes, a view
 * that takes photos, and the system's own camera and photo library. QR codes go straight from the
 * scanner to the caller. PDF417 codes whose bytes were lost, and pictures chosen by the user, go
 * through `usePictureReader`, whose view must be rendered for that. Photos are handed over as
 * described copies, while pictures taken or picked for codes are deleted once read.
 */
import { CameraView, Camera as Native, type PermissionResponse } from 'expo-camera';
import { hasPlatformFeatureAsync } from 'expo-device';
import { File } from 'expo-file-system';
import {
  getPendingResultAsync,
  launchCameraAsync,
  launchImageLibraryAsync,
  UIImagePickerPreferredAssetRepresentationMode,
} from 'expo-image-picker';
import { useImperativeHandle, useRef } from 'react';
import { Linking, Platform } from 'react-native';
import { describeCopy } from '../pickFile/describeCopy';
import { aboveLayers } from '../systemSheets';
import type {
  Camera,
  CameraPermissionState,
  CodePicker,
  CodeViewProps,
  PhotoViewProps,
  TakeLostPhoto,
  TakeSystemPhoto,
} from './Camera';
import { describePhoto } from './describePhoto';
import { photoName } from './photoName';
import { usePictureReader } from './usePictureReader';

export type { Camera, CameraDevice, CameraPermissionState, CodeKind, PhotoViewHandle } from './Camera';

/**
 * Any status other than granted or denied becomes "undetermined".
 */
const describe = ({ granted, canAskAgain, status }: PermissionResponse): CameraPermissionState => ({
  granted,
  canAskAgain,
  status: status === 'granted' || status === 'denied' ? status : 'undetermined',
});

export const camera: Camera = {
  isSupported: true,
  isPresent: async () => true,
  // Every iPhone and iPad has one.
  hasBackCamera: async () => Platform.OS === 'ios' || hasPlatformFeatureAsync('android.hardware.camera'),
  readPermission: async () => describe(await Native.getCameraPermissionsAsync()),
  askForPermission: async () => describe(await Native.requestCameraPermissionsAsync()),
  openSettings: () => Linking.openSettings(),
};

/** Reads the picture as Base64, and deletes it from the cache: it shows an identity card. */
const takeOutOfCache = async (uri: string) => {
  // For a picture from the library too, the address is that of the picker's copy in the cache.
  const copy = new File(uri);
  try {
    return await copy.base64();
  } finally {
    // Runs also when reading fails, so the picture doesn't stay behind.
    if (copy.exists) copy.delete();
  }
};

/** What Android puts where bytes are no valid UTF-8. */
const UNREADABLE = '\ufffd';
/** Enough for a small code, and read quickly; cameras give up to 50 megapixels. */
const PICTURE_SIZE = Platform.OS === 'android' ? '1920x1080' : undefined;

/** The picture of the back camera, which reads codes. */
export function CodeView({ kind, onRead, onFail }: CodeViewProps) {
  const view = useRef<CameraView>(null);
  const { readPicture, view: reader } = usePictureReader();
  // Refs, since the scanner calls back many times in a row: each call must see the latest values
  // at once, without a new render.
  const isReading = useRef(false);
  const lastRead = useRef<string>(undefined);
  /** Android finds codes whose bytes it can't give: they are read from a picture that is taken at that moment. */
  const readAgain = async (raw: string) => {
    // The scanner reports a code again and again while it is in view. One picture at a time is
    // enough, and a code that was already read needs no other.
    if (isReading.current || raw === lastRead.current) return;
    isReading.current = true;
    try {
      const picture = await view.current?.takePictureAsync({ quality: 0.8, shutterSound: false });
      if (!picture) return;
      for (const content of await readPicture(await takeOutOfCache(picture.uri), kind)) {
        // Set only when the picture yielded a code. After a blurred picture with none, the next
        // scan of the same code takes another.
        lastRead.current = raw;
        onRead(content);
      }
    } catch (error) {
      console.warn('A code could not be read from a picture:', error);
    } finally {
      isReading.current = false;
    }
  };
  return (
    <>
      <CameraView
        ref={view}
        facing="back"
        style={{ flex: 1 }}
        pictureSize={PICTURE_SIZE}
        animateShutter={false}
        barcodeScannerSettings={{ barcodeTypes: [kind] }}
        onBarcodeScanned={({ data, raw = data }) => {
          // For PDF417 the raw content is preferred to `data`. A single replacement character in
          // it means that bytes were lost, so `onRead` isn't given that text but what the picture
          // yields.
          if (kind === 'qr') onRead(data);
          else if (raw.includes(UNREADABLE)) void readAgain(raw);
          else onRead(raw);
        }}
        onMountError={onFail}
      />
      {reader}
    </>
  );
}

export const useCodePicker = (): CodePicker => {
  const { readPicture, view } = usePictureReader();
  const pickCodes: CodePicker['pickCodes'] = async (kind) => {
    const { assets } = await aboveLayers(() =>
      launchImageLibraryAsync({
        mediaTypes: 'images',
        quality: 0.8,
        preferredAssetRepresentationMode: UIImagePickerPreferredAssetRepresentationMode.Compatible,
      }),
    );
    // Without a choice there are no assets, and the answer is null. A picture without codes is
    // different: it goes to the reader.
    const picked = assets?.[0];
    return picked ? readPicture(await takeOutOfCache(picked.uri), kind) : null;
  };
  return { pickCodes, view };
};

export const takeSystemPhoto: TakeSystemPhoto = async () => {
  // The system refuses the camera to an application that may not use it by itself.
  await Native.requestCameraPermissionsAsync();
  const { assets } = await aboveLayers(() => launchCameraAsync({ mediaTypes: 'images', quality: 1 }));
  const photo = assets?.[0];
  return photo ? describePhoto(photo) : null;
};

export const takeLostPhoto: TakeLostPhoto = async () => {
  const result = await getPendingResultAsync();
  // The pending result may be null, or an error object that has no `assets`; both end as null.
  const photo = result && 'assets' in result ? result.assets?.[0] : undefined;
  return photo ? describePhoto(photo) : null;
};

/** The picture of the back camera, which takes photos. */
export function PhotoView({ ref, onReady, onFail }: PhotoViewProps) {
  const view = useRef<CameraView>(null);
  // Gives the parent `takePhoto` alone instead of the whole camera view. It rejects when the view
  // isn't mounted or no photo comes back, so callers never receive null.
  useImperativeHandle(ref, () => ({
    takePhoto: async () => {
      if (!view.current) throw new Error('camera not ready');
      const photo = await view.current.takePictureAsync({ quality: 0.9 });
      if (!photo) throw new Error('capture failed');
      return describeCopy(photo.uri, photoName(), 'image/jpeg');
    },
  }));
  return <CameraView ref={view} facing="back" style={{ flex: 1 }} onCameraReady={onReady} onMountError={onFail} />;
}

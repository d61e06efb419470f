import { useEffect, useEffectEvent, useImperativeHandle, useRef } from 'react';
import { pause } from '#/utils/pause';
import { identity } from '../identity';
import { describeFile, pickFile } from '../pickFile';
import { chooseFiles } from '../pickFile/chooseFiles';
import type {
  Camera,
  CameraPermissionState,
  CodePicker,
  CodeViewProps,
  PhotoViewProps,
  TakeLostPhoto,
  TakeSystemPhoto,
} from './Camera';
import { photoName } from './photoName';

export type { Camera, CameraDevice, CameraPermissionState, CodeKind, PhotoViewHandle } from './Camera';

const LOOK_EVERY_MS = 100;
const FILLING = { display: 'block', width: '100%', height: '100%', objectFit: 'cover' } as const;

const granted: CameraPermissionState = { granted: true, canAskAgain: true, status: 'granted' };
// A browser asks no second time: its owner changes that beside the address.
const denied: CameraPermissionState = { granted: false, canAskAgain: false, status: 'denied' };
const undetermined: CameraPermissionState = { granted: false, canAskAgain: true, status: 'undetermined' };

/** The code of an identity card is 240 bars wide; the usual 640 pixels show too little of them. */
const SHARP = { width: { ideal: 1920 }, height: { ideal: 1080 } };
/** For photos: as many pixels as the camera gives to a film. */
const SHARPEST = { width: { ideal: 4096 }, height: { ideal: 3072 } };

const openStream = (deviceId?: string, size = SHARP) => {
  const which = deviceId ? { deviceId: { exact: deviceId } } : { facingMode: 'environment' };
  return navigator.mediaDevices.getUserMedia({ video: { ...size, ...which } });
};
const close = (stream: MediaStream) => {
  for (const track of stream.getTracks()) track.stop();
};

const list = async () => {
  const devices = (await navigator.mediaDevices?.enumerateDevices()) ?? [];
  return devices.filter(({ kind }) => kind === 'videoinput');
};
const isPresent = async () => (await list()).length > 0;

/** Undefined in browsers that don't tell. */
const findPermission = async () =>
  navigator.permissions?.query({ name: 'camera' as PermissionName }).catch(() => undefined);
/** Some browsers forget the permission at once, and ask again whenever a camera is started. */
let wasAllowed = false;

export const camera: Camera = {
  isSupported: navigator.mediaDevices !== undefined,
  isPresent,
  hasBackCamera: async () => ['phone', 'tablet'].includes(identity.device.kind) && isPresent(),
  readPermission: async () => {
    const state = (await findPermission())?.state;
    if (state === 'denied') return denied;
    return state === 'granted' || wasAllowed ? granted : undetermined;
  },
  askForPermission: async () => {
    try {
      close(await openStream());
      wasAllowed = true;
      return granted;
    } catch (error) {
      if (!(error instanceof DOMException) || error.name !== 'NotAllowedError') throw error;
      // Whoever only closed the question can be asked again.
      return (await findPermission())?.state === 'prompt' ? undetermined : denied;
    }
  },
  list,
  subscribe: (onChange) => {
    const stopped = new AbortController();
    const { signal } = stopped;
    navigator.mediaDevices?.addEventListener('devicechange', onChange, { signal });
    // The owner changes it beside the address, without leaving the page.
    void findPermission().then((permission) => permission?.addEventListener('change', onChange, { signal }));
    return () => stopped.abort();
  },
};

/** The picture of a camera, which reads codes. */
export function CodeView({ kind, onRead, onFail, deviceId, isMirrored, onStart }: CodeViewProps) {
  const video = useRef<HTMLVideoElement>(null);
  const report = useEffectEvent(onRead);
  const fail = useEffectEvent(onFail);
  const start = useEffectEvent((id: string) => onStart?.(id));
  useEffect(() => {
    const stopped = new AbortController();
    const run = async () => {
      // This comes before the camera is opened: if it failed afterwards, nobody would close the camera.
      const { readCodes } = await import('./browserReader');
      const stream = await openStream(deviceId);
      const view = video.current;
      if (stopped.signal.aborted || !view) return close(stream);
      stopped.signal.addEventListener('abort', () => close(stream));
      view.srcObject = stream;
      await view.play();
      start(stream.getVideoTracks()[0]?.getSettings().deviceId ?? '');
      for (let look = 0; !stopped.signal.aborted; look++) {
        for (const content of await readCodes(view, kind, look)) report(content);
        await pause(LOOK_EVERY_MS);
      }
    };
    run().catch((error) => {
      if (stopped.signal.aborted) return;
      console.warn('The camera can read no codes:', error);
      fail();
    });
    return () => stopped.abort();
  }, [kind, deviceId]);
  return <video ref={video} muted playsInline style={{ ...FILLING, scale: isMirrored ? '-1 1' : undefined }} />;
}

const pickCodes: CodePicker['pickCodes'] = async (kind) => {
  const file = await pickFile(['image/*']);
  if (!file) return null;
  const { readCodesOfFile } = await import('./browserReader');
  return readCodesOfFile(new Blob([file.bytes as BlobPart]), kind);
};

export const useCodePicker = (): CodePicker => ({ pickCodes, view: null });

/** Browsers of phones open the camera instead of the dialog for files; the others have no such way. */
export const takeSystemPhoto: TakeSystemPhoto = async () => {
  if (!('capture' in HTMLInputElement.prototype)) throw new Error('This browser opens no camera');
  const [photo] = await chooseFiles(['image/*'], { fromCamera: true });
  return photo ? describeFile(photo) : null;
};

/** A page that has ended gets nothing any more. */
export const takeLostPhoto: TakeLostPhoto = async () => null;

const PHOTO_QUALITY = 0.9;

const takePicture = async (video: HTMLVideoElement | null) => {
  if (!video?.videoWidth) throw new Error('camera not ready');
  const canvas = document.createElement('canvas');
  Object.assign(canvas, { width: video.videoWidth, height: video.videoHeight });
  canvas.getContext('2d')?.drawImage(video, 0, 0);
  const photo = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/jpeg', PHOTO_QUALITY));
  if (!photo) throw new Error('capture failed');
  return describeFile(new File([photo], photoName(), { type: photo.type }));
};

/** The picture of the back camera, which takes photos. */
export function PhotoView({ ref, onReady, onFail }: PhotoViewProps) {
  const video = useRef<HTMLVideoElement>(null);
  useImperativeHandle(ref, () => ({ takePhoto: () => takePicture(video.current) }));
  const reportReady = useEffectEvent(onReady);
  const fail = useEffectEvent(onFail);
  useEffect(() => {
    const stopped = new AbortController();
    const run = async () => {
      const stream = await openStream(undefined, SHARPEST);
      const view = video.current;
      if (stopped.signal.aborted || !view) return close(stream);
      stopped.signal.addEventListener('abort', () => close(stream));
      view.srcObject = stream;
      await view.play();
      reportReady();
    };
    run().catch((error) => {
      if (stopped.signal.aborted) return;
      console.warn('The camera can take no photos:', error);
      fail();
    });
    return () => stopped.abort();
  }, []);
  return <video ref={video} muted playsInline style={FILLING} />;
}

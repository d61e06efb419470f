import { useEffect, useEffectEvent, useRef } from 'react';
import { identity } from '../identity';
import type { Camera, CameraPermissionState, QrViewProps } from './Camera';

export type { Camera, CameraPermissionState };

const LOOK_EVERY_MS = 150;

const granted: CameraPermissionState = { granted: true, canAskAgain: true, status: 'granted' };
// A browser asks no second time: its owner changes that beside the address.
const denied: CameraPermissionState = { granted: false, canAskAgain: false, status: 'denied' };
const undetermined: CameraPermissionState = { granted: false, canAskAgain: true, status: 'undetermined' };

const openStream = () => navigator.mediaDevices.getUserMedia({ video: { facingMode: 'environment' } });
const close = (stream: MediaStream) => {
  for (const track of stream.getTracks()) track.stop();
};

// Browsers give pages over plain HTTP no cameras at all.
const isPresent = async () => {
  const devices = (await navigator.mediaDevices?.enumerateDevices()) ?? [];
  return devices.some(({ kind }) => kind === 'videoinput');
};

export const camera: Camera = {
  isPresent,
  hasBackCamera: async () => ['phone', 'tablet'].includes(identity.device.kind) && isPresent(),
  readPermission: async () => {
    // Not every browser tells.
    const answer = await navigator.permissions?.query({ name: 'camera' as PermissionName }).catch(() => null);
    return answer?.state === 'granted' ? granted : answer?.state === 'denied' ? denied : undetermined;
  },
  askForPermission: async () => {
    try {
      close(await openStream());
      return granted;
    } catch (error) {
      if (error instanceof DOMException && error.name === 'NotAllowedError') return denied;
      throw error;
    }
  },
};

/** The picture of the back camera, which reads QR codes. */
export function QrView({ onRead, isPaused }: QrViewProps) {
  const video = useRef<HTMLVideoElement>(null);
  const report = useEffectEvent(onRead);
  useEffect(() => {
    const stopped = new AbortController();
    const run = async () => {
      const [{ readCodes }, stream] = await Promise.all([import('./readCodes'), openStream()]);
      const view = video.current;
      if (stopped.signal.aborted || !view) return close(stream);
      stopped.signal.addEventListener('abort', () => close(stream));
      view.srcObject = stream;
      await view.play();
      if (isPaused) return;
      while (!stopped.signal.aborted) {
        for (const text of await readCodes(view)) report(text);
        await new Promise((resolve) => setTimeout(resolve, LOOK_EVERY_MS));
      }
    };
    run().catch((error) => {
      if (!stopped.signal.aborted) console.warn('The camera can read no codes:', error);
    });
    return () => stopped.abort();
  }, [isPaused]);
  return <video ref={video} muted playsInline style={{ width: '100%', height: '100%', objectFit: 'cover' }} />;
}

import { Suspense, useCallback } from 'react';
import { useHasBackCamera } from '../../../components/camera/cameraQueries';
import { useLazyLayer } from '../../../components/layers/useLazyLayer';
import { lazyPart } from '../../../components/lazyPart';
import { captureWithSystemCamera, SystemCameraUnavailableError } from './sources';
import type { UploadedFile } from './UploadedFile';

const PhotoLayer = lazyPart(() => import('./PhotoLayer'));

/**
 * Takes photos: with the camera that people know from their system or, where there is none, with one of our own, whose
 * layer `camera` must be drawn. `photograph` is absent on devices that nobody holds up to a mouth.
 */
export const usePhotograph = (ingest: (photos: readonly UploadedFile[]) => void) => {
  const hasCamera = useHasBackCamera();
  const { isOpen, isWanted, open, close } = useLazyLayer();
  const photograph = useCallback(async () => {
    try {
      ingest(await captureWithSystemCamera());
    } catch (error) {
      if (!(error instanceof SystemCameraUnavailableError)) throw error;
      open();
    }
  }, [ingest, open]);
  const camera = isWanted && (
    <Suspense>
      <PhotoLayer isOpen={isOpen} onClose={close} onPhoto={(photo) => ingest([photo])} />
    </Suspense>
  );
  return { photograph: hasCamera ? photograph : undefined, camera };
};

import { Suspense, useCallback, useEffect, useEffectEvent } from 'react';
import { useHasBackCamera } from '#/components/camera/cameraQueries';
import { useLazyLayer } from '#/components/layers/useLazyLayer';
import { lazyPart } from '#/components/lazyPart';
import { takeLostPhoto } from '#/device/camera';
import { createLogger } from '#/library/logging/createLogger';
import { persistedDevice$ } from '#/library/storage/persisted';
import { usePatientId } from '#/records/patients/PatientIdProvider';
import { useImpliedTreatmentId } from '#/records/treatments/impliedContext';
import { captureWithSystemCamera, SystemCameraUnavailableError } from './sources';
import { toUploadedFile, type UploadedFile } from './UploadedFile';

const logger = createLogger('Photograph');

const PhotoLayer = lazyPart(() => import('./PhotoLayer'));

/**
 * The patient and treatment for whom the system's camera is open. If the system ends the application meanwhile, the
 * photo is added to them at the next start.
 */
const photographed$ = persistedDevice$<string | null>('photographed', null);

/**
 * Takes photos with the system's camera or, where there is none, with the `PhotoLayer`: render `camera` for it.
 * `photograph` is absent on devices without a back camera, since nobody holds them up to a mouth.
 */
export const usePhotograph = (ingest: (photos: readonly UploadedFile[]) => void) => {
  const hasCamera = useHasBackCamera();
  const { isOpen, isWanted, open, close } = useLazyLayer();
  const place = [usePatientId(), useImpliedTreatmentId()].join();

  const photograph = useCallback(async () => {
    photographed$.set(place);
    try {
      ingest(await captureWithSystemCamera());
    } catch (error) {
      if (!(error instanceof SystemCameraUnavailableError)) throw error;
      open();
    } finally {
      photographed$.set(null);
    }
  }, [place, ingest, open]);

  const takeUp = useEffectEvent(async () => {
    if (photographed$.peek() !== place) return;
    photographed$.set(null);
    const photo = await takeLostPhoto();
    if (photo) ingest([toUploadedFile(photo)]);
  });
  useEffect(() => {
    takeUp().catch((error) => logger.warn('A photo was lost with the application that took it', error));
  }, []);

  const camera = isWanted && (
    <Suspense>
      <PhotoLayer isOpen={isOpen} onClose={close} onPhoto={(photo) => ingest([photo])} />
    </Suspense>
  );
  return { photograph: hasCamera ? photograph : undefined, camera };
};

import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useForm } from 'react-final-form';
import { useCodePicker } from '#/device/camera';
import { createLogger } from '#/library/logging/createLogger';
import { useTracking } from '#/library/tracking/useTracking';
import type { PatientFormValues } from '../form/patientRecord';
import { applyToForm } from './applyToForm';
import { latin1ToBytes } from './latin1ToBytes';
import { parsePdf417 } from './parsePdf417';

const logger = createLogger('useIdCardScanner');

/** The delay before the layer closes, during which it shows that the card was read. */
const CLOSE_AFTER_MS = 400;

/** Where in a camera's picture people hold the barcode, as shares of its width and height. */
export const LIVE_SCAN_ROI = { x: 0.05, y: 0.2, width: 0.9, height: 0.6 } as const;

type Outcome = 'filled' | 'foreign' | 'not-found' | 'unreadable';

/** Fills in the surrounding form from the first identity card that is found by the camera or in a chosen picture. */
export const useIdCardScanner = (onDone: () => void) => {
  const form = useForm<PatientFormValues>();
  const { trackEvent } = useTracking();
  const { pickCodes, view } = useCodePicker();
  const [outcome, setOutcome] = useState<Outcome>();
  const [isReadingImage, setIsReadingImage] = useState(false);
  // Ignores further codes: the camera may find several at once, and a result may arrive after the layer was closed.
  const isOver = useRef(false);
  useEffect(() => {
    isOver.current = false;
    return () => {
      isOver.current = true;
    };
  }, []);

  const read = (content: string, method: 'camera' | 'image') => {
    if (isOver.current) return;
    const { bytes, lossy } = latin1ToBytes(content);
    isOver.current = applyToForm(form, parsePdf417(bytes, { byteRecoveryLossy: lossy }));
    setOutcome(isOver.current ? 'filled' : 'foreign');
    if (isOver.current) trackEvent('patient:id_scanned', { method });
  };

  const scanImage = async () => {
    setOutcome(undefined);
    setIsReadingImage(true);
    try {
      const codes = await pickCodes('pdf417');
      if (codes?.length === 0) setOutcome('not-found');
      for (const content of codes ?? []) read(content, 'image');
    } catch (error) {
      logger.warn('A picture could not be read', error);
      setOutcome('unreadable');
    }
    setIsReadingImage(false);
  };

  const finish = useEffectEvent(onDone);
  useEffect(() => {
    if (outcome !== 'filled') return;
    const timer = setTimeout(finish, CLOSE_AFTER_MS);
    return () => clearTimeout(timer);
  }, [outcome]);

  return { outcome, view, scanImage, isReadingImage, onRead: (content: string) => read(content, 'camera') };
};

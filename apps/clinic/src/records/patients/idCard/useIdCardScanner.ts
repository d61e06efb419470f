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

/** So that it is seen that the card was read. */
const CLOSE_AFTER_MS = 400;

type Outcome = 'filled' | 'foreign' | 'not-found' | 'unreadable';

/** Fills the form around it with the first identity card that the camera sees, or that is on a chosen picture. */
export const useIdCardScanner = (onDone: () => void) => {
  const form = useForm<PatientFormValues>();
  const { trackEvent } = useTracking();
  const { pickCodes, view } = useCodePicker();
  const [outcome, setOutcome] = useState<Outcome>();
  const [isReadingImage, setIsReadingImage] = useState(false);
  // Several codes can be seen at the same moment, and one that was being read when the layer was closed comes too late.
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

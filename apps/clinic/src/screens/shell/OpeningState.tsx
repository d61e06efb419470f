import { useEffect, useState } from 'react';
import { NonIdealState, waitingIcon } from '#/components/NonIdealState';
import { ShellBackdrop } from './ShellBackdrop';

const SHOWN_AFTER_MS = 400;

/**
 * Shown instead of the clinic while its database opens. That usually takes a moment, but much longer while another
 * browser tab writes a first download into the same database.
 */
export function OpeningState() {
  const [isSlow, setIsSlow] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setIsSlow(true), SHOWN_AFTER_MS);
    return () => clearTimeout(timer);
  }, []);
  return isSlow ? (
    <ShellBackdrop>
      <NonIdealState testID="opening-state" icon={waitingIcon} title="جارٍ فتح البيانات" />
    </ShellBackdrop>
  ) : null;
}

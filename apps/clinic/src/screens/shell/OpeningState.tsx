import { useEffect, useState } from 'react';
import { NonIdealState, waitingIcon } from '#/components/NonIdealState';
import { ShellBackdrop } from './ShellBackdrop';

const SHOWN_AFTER_MS = 400;

/**
 * Stands in for the clinic while its database opens: usually for a moment, and much longer while the same database
 * takes in a first download, as of another browser tab.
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

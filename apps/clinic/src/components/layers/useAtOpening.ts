import { useState } from 'react';

/**
 * What held when a layer was opened, until it is opened again: what arrives meanwhile changes neither what its form
 * began with, nor the layer while it is leaving.
 *
 *     const opened = useAtOpening(isOpen, () => ({ ...record, paid_at: new Date().toISOString() }));
 */
export const useAtOpening = <Value>(isOpen: boolean, read: () => Value): Value => {
  const [kept, setKept] = useState(() => ({ isOpen, value: read() }));
  if (kept.isOpen === isOpen) return kept.value;
  const next = { isOpen, value: isOpen ? read() : kept.value };
  setKept(next);
  return next.value;
};

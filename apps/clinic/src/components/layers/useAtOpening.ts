import { useState } from 'react';

/**
 * Keeps the value from the moment when a layer was opened, until it is opened again. Later updates change neither the
 * initial values of its form, nor the layer while it is closing.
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

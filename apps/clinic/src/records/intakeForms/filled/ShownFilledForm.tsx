/*
 * Draws the viewer for the form in the address, hands it no id while the patient's tab is not in
 * front, and clears the address on closing.
 */
import { Suspense, useCallback, useRef } from 'react';
import { lazyPart } from '#/components/lazyPart';
import { useIsTabInFront } from '#/components/tabs/tabInFront';
import { useShownFormId } from './useShownFormId';

const FilledFormViewer = lazyPart(async () => ({
  default: (await import('../viewer/FilledFormViewer')).FilledFormViewer,
}));

/** Opens the form that the address names, in a layer above the patient's tab. */
export function ShownFilledForm({ patientId }: { patientId: string }) {
  const [formId, show] = useShownFormId();
  const shownId = useIsTabInFront() ? formId : null;
  const close = useCallback(() => show(null), [show]);
  const isWanted = useRef(false);
  // Stays true once a form was shown, so the viewer then remains mounted and gets null as its id
  // instead of being removed.
  isWanted.current ||= shownId !== null;
  if (!isWanted.current) return null;
  return (
    <Suspense fallback={null}>
      <FilledFormViewer patientId={patientId} filledFormId={shownId} onClose={close} />
    </Suspense>
  );
}

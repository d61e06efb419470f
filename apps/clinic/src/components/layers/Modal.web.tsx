import type { ModalProps } from './Modal.types';
import { useLayers } from './useLayers';

/** A panel above everything else, with the focus kept inside until it closes. */
export function Modal(props: ModalProps) {
  const layers = useLayers(props);
  return layers && <layers.RadixModal {...props} />;
}

import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { tellNotLoaded } from '../lazyPart';

type Layers = typeof import('./radixLayers');

/** By then, the first screen has loaded. */
const START_IS_OVER_AFTER_MS = 2000;

let layers: Layers | undefined;
let isComing = false;

const loadLayers = async () => {
  layers ??= await import('./radixLayers');
};

const loadAfterStart = () => {
  if (isComing || layers) return;
  isComing = true;
  // Without a network the first layer that opens tries again.
  setTimeout(() => loadLayers().catch(() => {}), START_IS_OVER_AFTER_MS);
};

/** For parts within an open layer, whose code is there. */
export const loadedLayers = () => layers;

type Props = { isOpen: boolean; onClose: () => void /** Nobody has pressed anything for it. */; isBubble?: boolean };

/**
 * Loads the code of the page's layers lazily: after the start, or when the first layer opens. A layer that never opened
 * renders nothing.
 */
export const useLayers = ({ isOpen, onClose, isBubble = false }: Props): Layers | undefined => {
  const wasOpened = useRef(false);
  if (isOpen) wasOpened.current = true;
  const [, setIsLoaded] = useState(false);
  const isAwaited = isOpen && !layers;
  const giveUp = useEffectEvent(() => {
    if (!isBubble) tellNotLoaded();
    onClose();
  });
  useEffect(() => {
    if (isAwaited) loadLayers().then(() => setIsLoaded(true), giveUp);
    else loadAfterStart();
  }, [isAwaited]);
  return wasOpened.current ? layers : undefined;
};

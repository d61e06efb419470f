import { useEffect, useEffectEvent } from 'react';
import { giveBrowserBackTo } from '#/device/browserBack';
import { createBackHandlers } from './backHandlers';

const openLayers = createBackHandlers();

giveBrowserBackTo({ isOpen: () => openLayers.areThere(), takeBack: openLayers.handle });

/** Whether any layer is open, also on phones. */
export const isLayerOpen = () => openLayers.areThere('layer');
/** Closes all layers as the back button would, one after the other. */
export const closeLayers = openLayers.handleAll;

/**
 * The browser's back button closes the uppermost layer, as a phone's does, and leaves the page below in place. A step of
 * the page itself can be left so, too.
 */
export const useBrowserBack = (isOpen: boolean, onBack: () => void, name: 'layer' | 'step' = 'layer') => {
  const takeBack = useEffectEvent(() => {
    onBack();
    return true;
  });
  useEffect(() => {
    if (!isOpen) return;
    return openLayers.addListener({ name, callback: () => takeBack() });
  }, [isOpen, name]);
};

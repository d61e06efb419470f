import * as layers from '#/components/layers/radixLayers';

/** Browsers load the layers right after the start. In tests they are there at once. */
export const useLayers = () => layers;
export const loadedLayers = () => layers;

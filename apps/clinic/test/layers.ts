import * as layers from '#/components/layers/radixLayers';

/** What comes in a browser right after the start is there at once. */
export const useLayers = () => layers;
export const loadedLayers = () => layers;

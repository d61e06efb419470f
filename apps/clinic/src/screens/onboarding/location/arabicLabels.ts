/** The parts of a vector map's style that are read here. */
export type MapStyle = {
  /** Our own style says up to which zoom it shows anything. */
  metadata?: { closestView?: number };
  sources?: Record<string, unknown>;
  layers?: { type: string; layout?: Record<string, unknown> }[];
};

const ARABIC_NAME = ['coalesce', ['get', 'name:ar'], ['get', 'name']];

/** The same map with its names in Arabic, where it knows them. */
export const arabicLabels = <Style extends MapStyle>(style: Style): Style => ({
  ...style,
  layers: style.layers?.map((layer) => {
    const isName = layer.type === 'symbol' && JSON.stringify(layer.layout?.['text-field'] ?? '').includes('name');
    return isName ? { ...layer, layout: { ...layer.layout, 'text-field': ARABIC_NAME } } : layer;
  }),
});

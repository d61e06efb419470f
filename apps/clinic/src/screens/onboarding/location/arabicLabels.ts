/** The parts of a vector map's style that are read here. */
export type MapStyle = {
  /** Our own style says up to which zoom it shows anything. */
  metadata?: { closestView?: number };
  sources?: Record<string, { type?: string }>;
  layers?: { type: string; layout?: Record<string, unknown> }[];
};

/** The source that the map's streets come from; undefined where a style has none. */
export const baseSourceId = ({ sources = {} }: MapStyle) => {
  const ids = Object.keys(sources);
  return ids.find((id) => sources[id]?.type === 'vector') ?? ids[0];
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

export type MapCenter = [longitude: number, latitude: number];

export type VectorMapProps = {
  /** A document in the style format of MapLibre. Another one is taken over without moving the map. */
  mapStyle: object;
  initialCenter: MapCenter;
  initialZoom: number;
  onLoaded: () => void;
  /** Called when nothing of the map can be shown. */
  onFailed: () => void;
  /** Called when a movement ends. */
  onCenterChange: (center: MapCenter) => void;
  /** For screen readers. */
  label: string;
  testID?: string;
};

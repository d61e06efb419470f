export type MapCenter = [longitude: number, latitude: number];

export type VectorMapProps = {
  /** A document in the style format of MapLibre. Another one is taken over without moving the map. */
  mapStyle: object;
  initialCenter: MapCenter;
  initialZoom: number;
  onLoaded: () => void;
  /** Nothing of it can be shown. */
  onFailed: () => void;
  /** Wherever a movement ends. */
  onCenterChange: (center: MapCenter) => void;
  /** Spoken. */
  label: string;
  testID?: string;
};

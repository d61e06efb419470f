import { Camera, Map as NativeMap, type StyleSpecification } from '@maplibre/maplibre-react-native';
import type { VectorMapProps } from './VectorMap';

export type { MapCenter } from './VectorMap';

/** A map that is moved by hand. */
export const VectorMap = ({
  mapStyle,
  initialCenter,
  initialZoom,
  onLoaded,
  onFailed,
  onCenterChange,
  label,
  testID,
}: VectorMapProps) => (
  <NativeMap
    testID={testID}
    aria-label={label}
    mapStyle={mapStyle as StyleSpecification}
    logo={false}
    compass={false}
    attribution
    touchRotate={false}
    touchPitch={false}
    onDidFinishLoadingMap={onLoaded}
    onDidFailLoadingMap={onFailed}
    onRegionDidChange={({ nativeEvent }) => onCenterChange(nativeEvent.center)}
  >
    <Camera initialViewState={{ center: initialCenter, zoom: initialZoom }} />
  </NativeMap>
);

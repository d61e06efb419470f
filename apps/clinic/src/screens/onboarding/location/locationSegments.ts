import type { useDeviceKind } from '#/components/camera/useDeviceKind';

type Given = { isMapEnabled: boolean; isGpsOffered: boolean; hasValue: boolean };

/** Which ways to a location there are. */
export const locationSegments = ({ isMapEnabled, isGpsOffered, hasValue }: Given) => ({
  showMap: isMapEnabled,
  showGps: isGpsOffered,
  showRow: isMapEnabled || isGpsOffered || hasValue,
  /** Beside the map's button an icon is enough. */
  gpsLabelled: isGpsOffered && !isMapEnabled,
});

/** Computers guess where they are, often by kilometres. */
export const canOfferGps = (kind: ReturnType<typeof useDeviceKind>) => kind !== 'computer';

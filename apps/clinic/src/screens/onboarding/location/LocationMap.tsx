/*
 * Loads a map style, shows the map with it and lays a spinner, a pin or a failure notice on top
 * according to the load state. Failures of the style and of the map itself run into that one
 * state, which is also passed up to the parent.
 */
import { useEffect } from 'react';
import { View } from 'react-native';
import { Spinner } from '#/components/Spinner';
import { type MapCenter, VectorMap } from '#/device/map';
import type { ReaderGender } from '#/library/user/gendered';
import { CenterPin } from './CenterPin';
import { MapLoadFailed } from './MapLoadFailed';
import { useArabicMapStyle } from './useArabicMapStyle';
import { useMapLoadState } from './useMapLoadState';

type Props = {
  initialCenter: MapCenter;
  initialZoom: number;
  onCenterChange: (center: MapCenter) => void;
  onFailedChange: (isFailed: boolean) => void;
  onUseGps?: () => void;
  gender: ReaderGender;
  testID?: string;
};

/** A map under a pin that stays in its middle. */
export function LocationMap({
  initialCenter,
  initialZoom,
  onCenterChange,
  onFailedChange,
  onUseGps,
  gender,
  testID,
}: Props) {
  const style = useArabicMapStyle();
  // A style that failed to refresh counts as failed only if there is no earlier one to show, and
  // not while another try is running.
  const { state, dispatch } = useMapLoadState({ styleFailed: style.isError && !style.isFetching && !style.data });
  const isFailed = state.status === 'failed';
  // Runs again whenever the callback changes, so the parent should pass a stable one.
  useEffect(() => onFailedChange(isFailed), [isFailed, onFailedChange]);

  // Fetches the style only if that was what failed. The map is keyed by the attempt, so a new
  // attempt number mounts a fresh one.
  const retry = () => {
    if (style.isError) void style.refetch();
    dispatch('retry');
  };

  // The map opens no closer than the style's `closestView`: an initial zoom of 15 with a limit of
  // 14 opens at 14. Without a limit, 15 stays.
  return (
    <View className="flex-1 overflow-hidden bg-background-100">
      {style.data && (
        <VectorMap
          key={state.attempt}
          initialCenter={initialCenter}
          initialZoom={Math.min(initialZoom, style.data.metadata?.closestView ?? initialZoom)}
          mapStyle={style.data}
          onLoaded={() => dispatch('loaded')}
          onFailed={() => dispatch('map-failed')}
          onCenterChange={onCenterChange}
          label="خريطة لموقع العيادة، تُحرَّك بأسهم لوحة المفاتيح"
          testID={testID}
        />
      )}
      {state.status === 'loading' && (
        <View pointerEvents="none" className="absolute inset-0 items-center justify-center">
          <Spinner />
        </View>
      )}
      {isFailed ? (
        <MapLoadFailed gender={gender} onUseGps={onUseGps} onRetry={retry} />
      ) : (
        style.data && state.status === 'ready' && <CenterPin />
      )}
    </View>
  );
}

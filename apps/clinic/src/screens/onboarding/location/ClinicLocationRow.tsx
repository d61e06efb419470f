/*
 * Lets the user set the clinic's coordinates by map or GPS, and derives country and city from
 * them. Both ways end in `pick`, which looks up the place, checks it against the offered countries
 * and reports it through `onChange`. The chosen value itself belongs to the parent; only the
 * running source, the last problem and the state of the map layer are kept here. An answer that
 * arrives after the user has left is reported only if it agrees with the place then chosen.
 */
import { useValue } from '@legendapp/state/react';
import { ARAB_WORLD_MAP_VIEW, type CountryMapView, mapViewFor } from '@quorvelane/domain/places/mapViews';
import { useQueryClient } from '@tanstack/react-query';
import LocateFixed from 'lucide-react-native/icons/locate-fixed';
import MapIcon from 'lucide-react-native/icons/map';
import MapPinCheckInside from 'lucide-react-native/icons/map-pin-check-inside';
import { useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { useDeviceKind } from '#/components/camera/useDeviceKind';
import { FieldLabel } from '#/components/Field';
import { Icon } from '#/components/Icon';
import { useOpenState } from '#/components/layers/useOpenState';
import { quickActionPillTriggerClassName } from '#/components/pills/pillLook';
import { Text } from '#/components/Text';
import { getCurrentLocation } from '#/device/location';
import type { MapCenter } from '#/device/map';
import { DOMAIN } from '#/library/environment/environment';
import { isOnboardingMapLocationEnabled$, resolveOnboardingMapLocationEnabled } from '#/library/flags/featureFlags';
import { usePluralFormatting } from '#/library/locale/usePluralFormatting';
import { useTRPC } from '#/library/signedIn/useTRPC';
import { useTracking } from '#/library/tracking/useTracking';
import type { ReaderGender } from '#/library/user/gendered';
import type { ClinicLocation } from '../form/onboardingForm';
import { onboardingCopy } from '../onboardingCopy';
import { geocodeFailureReason, geocodeProblemMessage, settleGeocode } from './geocode';
import { LocationPickerLayer } from './LocationPickerLayer';
import { canOfferGps, locationSegments } from './locationSegments';

const LABEL = 'الموقع';
const CLOSE_ZOOM = 15;

type Props = {
  country: string;
  city: string;
  /** The country at which the map opens while no other is chosen. */
  hintedCountry: string | null;
  /** The countries in which a clinic can be opened. */
  offered: readonly string[];
  value: ClinicLocation | null;
  onChange: (location: ClinicLocation | null) => void;
  error?: string;
  gender: ReaderGender;
};

type Source = ClinicLocation['source'];

/**
 * The first view that exists wins: the chosen point up close, the chosen country, the hinted
 * country, Syria on the `sy` domain, and lastly the whole Arab world. Map coordinates are
 * longitude first, so the order must not be swapped.
 */
const initialViewOf = ({ value, country, hintedCountry }: Pick<Props, 'value' | 'country' | 'hintedCountry'>) => {
  if (value) return { mapCenter: [value.longitude, value.latitude], mapZoom: CLOSE_ZOOM } satisfies CountryMapView;
  const home = DOMAIN === 'sy' ? mapViewFor('SY') : null;
  return mapViewFor(country) ?? mapViewFor(hintedCountry) ?? home ?? ARAB_WORLD_MAP_VIEW;
};

/** The clinic's place, chosen on a map or taken from the device's position. It is optional. */
export function ClinicLocationRow({ country, city, hintedCountry, offered, value, onChange, error, gender }: Props) {
  const trpc = useTRPC();
  const queryClient = useQueryClient();
  const { trackEvent } = useTracking();
  const formatting = usePluralFormatting();
  const copy = onboardingCopy(gender);
  const picker = useOpenState({});
  // Names the way that is running. Any value disables both buttons, so two lookups can't be
  // started side by side, while only the button of that source shows a spinner.
  const [busy, setBusy] = useState<Source | null>(null);
  const [problem, setProblem] = useState<string | null>(null);
  const [seenCity, setSeenCity] = useState(city);
  // Sets state during rendering, which makes React render again at once, before the old problem is
  // shown beside the new city. `seenCity` must be updated as well, or this would repeat without
  // end.
  if (city !== seenCity) {
    setSeenCity(city);
    // The problem may have been that the city must be chosen by hand, which has just happened.
    if (city) setProblem(null);
  }
  // Undefined while the row is mounted, and set to the last country and city once it is gone. That
  // lets a lookup still under way tell whether its user is still here.
  const placeWhenLeft = useRef<{ country: string; city: string }>(undefined);
  // A change of country or city runs the cleanup and then the effect again, so the ref is cleared
  // straight away. Only on unmounting does the cleanup have the last word, and the place it
  // recorded stays.
  useEffect(() => {
    placeWhenLeft.current = undefined;
    return () => {
      placeWhenLeft.current = { country, city };
    };
  }, [country, city]);
  const { showMap, showGps, showRow, gpsLabelled } = locationSegments({
    isMapEnabled: resolveOnboardingMapLocationEnabled(useValue(isOnboardingMapLocationEnabled$)),
    isGpsOffered: canOfferGps(useDeviceKind()),
    hasValue: value !== null,
  });
  // Must stay below the hooks, which have to run in the same number and order on each render.
  if (!showRow) return null;

  const pick = async ([longitude, latitude]: MapCenter, source: Source, altitude: number | null) => {
    setBusy(source);
    // No retries: the user is waiting, and can choose the city by hand.
    const query = { ...trpc.onboarding.reverseGeocode.queryOptions({ longitude, latitude }), retry: false };
    // A timeout also cancels the query, so the abandoned request doesn't go on in the background.
    // What comes of the lookup is returned as an outcome with a `kind`, of which only "place"
    // carries a country and city.
    const outcome = await settleGeocode(() => queryClient.fetchQuery(query), {
      onTimeout: () => void queryClient.cancelQueries({ queryKey: query.queryKey }),
    });
    setBusy(null);
    // Without a place the coordinates are still worth keeping, so they go on with a null country
    // and city, and the user fills in the city by hand.
    const place = outcome.kind === 'place' ? outcome : { country: null, city: null };
    // If the user has left the step meanwhile, another place must not change their country and its currencies unseen.
    const chosen = placeWhenLeft.current;
    // If the user left with جرش in JO, an answer of دمشق in SY is dropped, but جرش in JO still
    // saves the coordinates. A failed lookup is dropped too, as null equals neither string.
    if (chosen && (chosen.country !== place.country || chosen.city !== place.city)) return;
    // Returns before `onChange`, so a point in a country that isn't offered leaves the earlier
    // value as it was. An unknown country passes, since there is nothing to compare.
    if (place.country && !offered.includes(place.country)) return setProblem(copy.locationOutsideCountries);
    onChange({ longitude, latitude, altitude, source, country: place.country, city: place.city });
    // Comes after `onChange`: a failed lookup is tracked and explained, but the point has already
    // been saved. Without a problem, this is also where an older message gives way to the new
    // outcome.
    const reason = geocodeFailureReason(outcome);
    if (reason) trackEvent('onboarding:geocode_failed', { reason, source });
    setProblem(geocodeProblemMessage(outcome, { gender, cityUnknown: copy.locationCityUnknown, formatting }));
  };

  const locateWithGps = async () => {
    setProblem(null);
    setBusy('gps');
    const found = await getCurrentLocation();
    // `busy` isn't reset on this path, because `pick` sets it to the same source and clears it
    // after the lookup. The spinner thus runs through both waits.
    if (found.kind === 'ok') return pick(found.center, 'gps', found.altitude);
    setBusy(null);
    setProblem(found.kind === 'denied' ? 'لم نحصل على إذن الوصول إلى موقعك.' : copy.locationFailed);
  };

  // The map layer covers the window, so it is closed first; progress and problems of the GPS are
  // shown in the row beneath.
  const leaveMapForGps = () => {
    picker.close();
    void locateWithGps();
  };

  const { mapCenter, mapZoom } = initialViewOf({ value, country, hintedCountry });
  // Both are shown: the server's error, which keeps the user on the step, must not be hidden by an older problem.
  const faults = [problem, error].filter(Boolean);
  return (
    <View className="mb-3 gap-1">
      <View className="flex-row flex-wrap items-center justify-between gap-2">
        <View className="shrink">
          <FieldLabel isOptional className="mb-0">
            {LABEL}
          </FieldLabel>
          <Text className="text-typography-500 text-xs">ليجدك المرضى على الخريطة لاحقًا</Text>
        </View>
        <View className="flex-row">
          {showMap && (
            <Button
              size="sm"
              variant="outline"
              part={showGps ? 'first' : undefined}
              isLoading={busy === 'map'}
              isDisabled={busy !== null}
              aria-pressed={value?.source === 'map'}
              className={quickActionPillTriggerClassName(value?.source === 'map')}
              onPress={() => {
                // A message about an earlier attempt would be out of place once a new one begins.
                setProblem(null);
                picker.open();
              }}
              testID="clinic-location-map"
            >
              <ButtonIcon as={MapIcon} />
              <ButtonText>الخريطة</ButtonText>
            </Button>
          )}
          {showGps && (
            <Button
              size="sm"
              variant="outline"
              part={showMap ? 'last' : undefined}
              isLoading={busy === 'gps'}
              isDisabled={busy !== null}
              aria-label="موقعي"
              aria-pressed={value?.source === 'gps'}
              className={quickActionPillTriggerClassName(value?.source === 'gps')}
              onPress={locateWithGps}
              testID="clinic-location-gps"
            >
              <ButtonIcon as={LocateFixed} />
              {gpsLabelled && <ButtonText>موقعي</ButtonText>}
            </Button>
          )}
        </View>
      </View>
      {value && (
        <View className="flex-row flex-wrap items-center gap-x-3">
          <View className="flex-row items-center gap-1">
            <Icon as={MapPinCheckInside} className="size-4 text-success-700" />
            <Text className="text-sm text-success-700">
              {value.source === 'map' ? 'حُدِّد على الخريطة' : 'حُدِّد من موقعك الحالي'}
            </Text>
          </View>
          <Button
            size="xs"
            variant="link"
            action="secondary"
            className="px-0"
            onPress={() => {
              // The problem belonged to the point being removed, so both go together. Country and
              // city aren't touched here: null concerns the location alone.
              setProblem(null);
              onChange(null);
            }}
          >
            <ButtonText className="text-sm underline">إزالة</ButtonText>
          </Button>
        </View>
      )}
      {faults.map((fault) => (
        <Text key={fault} role="alert" className="text-error-600 text-xs">
          {fault}
        </Text>
      ))}
      {showMap && (
        <LocationPickerLayer
          isOpen={picker.isOpen}
          onClose={picker.close}
          initialCenter={mapCenter}
          initialZoom={mapZoom}
          onConfirm={(center) => {
            // Closes before the lookup, whose spinner and problems appear in the row. A point on
            // the map has no altitude, hence null.
            picker.close();
            void pick(center, 'map', null);
          }}
          onUseGps={showGps ? leaveMapForGps : undefined}
          gender={gender}
        />
      )}
    </View>
  );
}

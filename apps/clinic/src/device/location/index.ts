/*
 * Turns the permission prompt and the position request into one of three results. A refusal gives
 * "denied", while an error from either step or a position that comes too late ends in the shared
 * catch as "unavailable".
 */
import { Accuracy, getCurrentPositionAsync, requestForegroundPermissionsAsync } from 'expo-location';
import { settleWithin } from '#/utils/settleWithin';
import { type CurrentLocation, POSITION_LIMIT_MS } from './CurrentLocation';

export type { CurrentLocation } from './CurrentLocation';

/** Asks for the permission first, where it was not given yet. */
export const getCurrentLocation = async (): Promise<CurrentLocation> => {
  try {
    const { granted } = await requestForegroundPermissionsAsync();
    if (!granted) return { kind: 'denied' };
    const { coords } = await settleWithin(
      getCurrentPositionAsync({ accuracy: Accuracy.High }),
      POSITION_LIMIT_MS,
      () => new Error('No position in time'),
    );
    // Longitude comes first, the order in which the map takes its center.
    return { kind: 'ok', center: [coords.longitude, coords.latitude], altitude: coords.altitude };
  } catch {
    return { kind: 'unavailable' };
  }
};

import { useIsFocused } from 'expo-router';
import { useEffect, useId, useRef } from 'react';
import { type FabRegistration, type FabSlotKey, useFabActions } from './FabProvider';

const isSameRecord = (a: object | null, b: object | null) => {
  if (a === null || b === null) return a === b;
  const [one, other] = [Object.entries(a), Object.entries(b)];
  return one.length === other.length && one.every(([key, value]) => Object.is(value, b[key as keyof typeof b]));
};

/** Shows a floating button for as long as the calling screen is in front. */
export const useFab = (slot: FabSlotKey, registration: FabRegistration | null) => {
  const { setFab } = useFabActions();
  const isFocused = useIsFocused();
  // Compared by content: a new but equal object at each render is no change.
  const latest = useRef(registration);
  if (!isSameRecord(latest.current, registration)) latest.current = registration;
  const stable = latest.current;

  // An effect of its own, so that a screen that leaves doesn't remove the buttons of the one that comes to the front:
  // all clean-ups of an update run before its effects.
  useEffect(() => (isFocused ? () => setFab(slot, null) : undefined), [slot, isFocused, setFab]);
  useEffect(() => {
    if (isFocused) setFab(slot, stable);
  }, [slot, stable, isFocused, setFab]);
};

/** Lifts the floating buttons over something at the screen's edge while the calling screen is in front. */
export const useFabOffset = (value: number | null) => {
  const { setOffset } = useFabActions();
  const id = useId();
  const offset = useIsFocused() ? value : null;
  useEffect(() => {
    setOffset(id, offset);
    return () => setOffset(id, null);
  }, [id, offset, setOffset]);
};

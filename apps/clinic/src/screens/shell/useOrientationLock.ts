/*
 * Applies the orientation that suits the window's size, and again whenever that size changes.
 * Failures are logged and never reach the screen.
 */
import { useEffect } from 'react';
import { useWindowDimensions } from 'react-native';
import { lockOrientation, type Orientation } from '#/device/orientation';
import { createLogger } from '#/library/logging/createLogger';
import { desiredOrientation } from './desiredOrientation';

const logger = createLogger('orientationLock');

/**
 * Shared by the whole app, so a remounted hook doesn't repeat a lock that already holds.
 */
let applied: Orientation | undefined;

const apply = async (orientation: Orientation) => {
  if (orientation === applied) return;
  try {
    await lockOrientation(orientation);
    // Set only after success, so that a failed lock is tried again at the next change of size.
    applied = orientation;
  } catch (error) {
    logger.warn('Failed to lock orientation', error);
  }
};

/** Locks phones to portrait; larger screens may turn. */
export const useOrientationLock = () => {
  const { width, height } = useWindowDimensions();
  useEffect(() => {
    if (width > 0 && height > 0) void apply(desiredOrientation(width, height));
  }, [width, height]);
};

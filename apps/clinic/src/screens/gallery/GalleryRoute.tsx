import { useValue } from '@legendapp/state/react';
import { Redirect } from 'expo-router';
import { env$ } from '#/library/environment/environment';
import { GalleryScreen } from './GalleryScreen';

/** For those who build the application; a clinic's own installation has no gallery. */
export function GalleryRoute() {
  const { name } = useValue(env$);
  return __DEV__ || name === 'build-time' ? <GalleryScreen /> : <Redirect href="/" />;
}

import { useValue } from '@legendapp/state/react';
import { Redirect } from 'expo-router';
import { env$ } from '#/library/environment/environment';
import { GalleryScreen } from './GalleryScreen';

/** The gallery is for developers; a clinic's own installation doesn't show it. */
export function GalleryRoute() {
  const { name } = useValue(env$);
  return __DEV__ || name === 'build-time' ? <GalleryScreen /> : <Redirect href="/" />;
}

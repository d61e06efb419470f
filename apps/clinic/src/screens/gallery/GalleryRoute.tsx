import { useValue } from '@legendapp/state/react';
import { Redirect } from 'expo-router';
import { env$ } from '#/library/environment/environment';
import { GalleryScreen } from './GalleryScreen';

/** The gallery is for developers: only development builds and the `build-time` environment show it. */
export function GalleryRoute() {
  const { name } = useValue(env$);
  return __DEV__ || name === 'build-time' ? <GalleryScreen /> : <Redirect href="/" />;
}

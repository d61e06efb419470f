import { queryOptions, useMutation, useQuery, useQueryClient, useSuspenseQuery } from '@tanstack/react-query';
import { useEffect } from 'react';
import { appState } from '../../device/appState';
import { camera } from '../../device/camera';

// The device answers, with or without a network, and its answers don't grow old by themselves.
const ofTheDevice = { staleTime: Number.POSITIVE_INFINITY, networkMode: 'always', retry: false } as const;

const permissionQuery = queryOptions({
  queryKey: ['os-permissions', 'cameraPermission', 'native'],
  queryFn: camera.readPermission,
  ...ofTheDevice,
});

/** Read anew when the user comes back, perhaps from the device's settings. */
export const useCameraPermission = () => {
  const queries = useQueryClient();
  useEffect(
    () =>
      appState.subscribe((state) => {
        if (state !== 'active') return;
        camera.readPermission().then(
          (permission) => queries.setQueryData(permissionQuery.queryKey, permission),
          () => {},
        );
      }),
    [queries],
  );
  return useSuspenseQuery(permissionQuery).data;
};

export const useRequestCameraPermission = () => {
  const queries = useQueryClient();
  return useMutation({
    mutationFn: camera.askForPermission,
    networkMode: 'always',
    onSuccess: (permission) => queries.setQueryData(permissionQuery.queryKey, permission),
  });
};

export const useCameraAvailability = () => ({
  hasCamera: useSuspenseQuery({
    queryKey: ['os-permissions', 'anyCamera', 'native'],
    queryFn: camera.isPresent,
    ...ofTheDevice,
  }).data,
});

/** Undefined until the device has answered. */
export const useHasBackCamera = (): boolean | undefined =>
  useQuery({
    queryKey: ['os-permissions', 'backCamera', 'native'],
    queryFn: () => camera.hasBackCamera().catch(() => false),
    ...ofTheDevice,
  }).data;

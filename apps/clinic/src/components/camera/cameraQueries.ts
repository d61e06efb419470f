import { queryOptions, useMutation, useQuery, useQueryClient, useSuspenseQuery } from '@tanstack/react-query';
import { useEffect } from 'react';
import { camera } from '#/device/camera';

// For queries that the device answers itself. They are refetched when the user comes back, perhaps from its settings.
const ofTheDevice = { networkMode: 'always', retry: false, staleTime: 0 } as const;

const permissionQuery = queryOptions({
  queryKey: ['os-permissions', 'cameraPermission', 'native'],
  queryFn: camera.readPermission,
  ...ofTheDevice,
});
const presenceQuery = queryOptions({
  queryKey: ['os-permissions', 'anyCamera', 'native'],
  queryFn: camera.isPresent,
  ...ofTheDevice,
});

/** Also refetches when something changes while the application is in front. */
const useRefresh = (refetch: () => unknown) => useEffect(() => camera.subscribe?.(() => void refetch()), [refetch]);

export const useCameraPermission = () => {
  const { data, refetch } = useSuspenseQuery(permissionQuery);
  useRefresh(refetch);
  return data;
};

export const useCameraAvailability = () => {
  const { data, refetch } = useSuspenseQuery(presenceQuery);
  useRefresh(refetch);
  return { hasCamera: data };
};

export const useRequestCameraPermission = () => {
  const queries = useQueryClient();
  return useMutation({
    mutationFn: camera.askForPermission,
    networkMode: 'always',
    onSuccess: (permission) => queries.setQueryData(permissionQuery.queryKey, permission),
  });
};

/** Undefined until the device has answered. */
export const useHasBackCamera = (): boolean | undefined =>
  useQuery({
    queryKey: ['os-permissions', 'backCamera', 'native'],
    queryFn: () => camera.hasBackCamera().catch(() => false),
    ...ofTheDevice,
    staleTime: Number.POSITIVE_INFINITY,
  }).data;

/*
 * Finds a person's row in the shared list of picture files, asks the query for its address, and
 * gives the transparent image while there is none.
 */
import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { useSystem } from '../data/liveQueries';
import { queryClient } from '../signedIn/queryClient';
import { EMPTY_IMAGE } from './EMPTY_IMAGE';
import type { ImageBucket } from './IMAGE_BUCKET_WIDTHS';
import { profilePictureQuery } from './profilePictureQuery';
import { usePictureFiles } from './usePictureFiles';

/**
 * Null ids make the query skip its lookup, so the hooks still run in the same order for somebody
 * without a picture.
 */
const NOBODY = { user_id: null, avatar_file_id: null };

/** The image source of a person's picture, and a function that looks it up again. */
export const useProfilePictureUrl = (userId: string | null, bucket: ImageBucket = 'sm') => {
  const system = useSystem();
  const file = usePictureFiles().find(({ user_id }) => user_id === userId) ?? NOBODY;
  const { data: uri, refetch } = useQuery(profilePictureQuery(system, file, bucket), queryClient);
  // Keeps the same source object between renders until the address changes.
  const source = useMemo(() => (uri ? { uri } : EMPTY_IMAGE), [uri]);
  return [source, refetch] as const;
};

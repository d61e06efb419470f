/*
 * Reads and changes signup reviews through the API and keeps the cached lists and cards in step.
 * All their query keys share one prefix, so a single invalidation after a change reaches every
 * status list and every card.
 */
import type { ReviewStatus } from '@quorvelane/superadmin-db/signUpReviews';
import { useQuery } from '@tanstack/react-query';
import { useIsFocused } from 'expo-router';
import { trpc } from '#/library/api/trpc';
import { queryClient } from '#/library/signedIn/queryClient';
import { useConsoleChange } from '../frame/useConsoleChange';
import { invalidateUserData } from '../users/userData';

/**
 * A new query on reviews must begin its key with this, or `refresh` won't reach it.
 */
export const SIGNUP_REVIEWS_QUERY_KEY = ['platform', 'signupReviews'] as const;
export const signupReviewCardQueryKey = (userId: string | null) =>
  [...SIGNUP_REVIEWS_QUERY_KEY, 'card', userId ?? 'none'] as const;

const { signupReviews } = trpc.platform;

/**
 * The status is part of the key, so each tab has its own cache entry. While the screen is out of
 * focus, the hook isn't subscribed to updates.
 */
export const useSignupReviewQueue = (status: ReviewStatus, enabled: boolean) =>
  useQuery({
    queryKey: [...SIGNUP_REVIEWS_QUERY_KEY, 'list', status],
    queryFn: () => signupReviews.list.query({ status }),
    enabled,
    subscribed: useIsFocused(),
  });

export const useSignupReviewCard = (userId: string | null) =>
  useQuery({
    queryKey: signupReviewCardQueryKey(userId),
    queryFn: () => signupReviews.get.query({ userId: userId ?? '' }),
    enabled: userId !== null,
    // Without this, the previous account's card would show while this one is loading.
    placeholderData: undefined,
    subscribed: useIsFocused(),
  });

const refresh = () => void queryClient.invalidateQueries({ queryKey: SIGNUP_REVIEWS_QUERY_KEY });

/**
 * Passes no refresh, since seeing the names changes nothing in the lists or cards.
 */
export const useRevealPatientSample = () =>
  useConsoleChange((userId: string) => signupReviews.revealPatientSample.mutate({ userId }));
export const useRescoreSignupReview = () =>
  useConsoleChange((userId: string) => signupReviews.rescore.mutate({ userId }), refresh);
export const useClearSignupReviews = () => useConsoleChange(signupReviews.clear.mutate, refresh);
/**
 * A ban also alters what the users section shows, so that data is invalidated along with the
 * reviews.
 */
export const useBanFromSignupReview = () =>
  useConsoleChange(signupReviews.ban.mutate, () => {
    refresh();
    invalidateUserData();
  });

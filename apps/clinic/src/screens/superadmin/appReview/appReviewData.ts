/*
 * Holds the queries and mutations for review sets. Lists, single sets and previews are cached
 * under keys with a common start, and a mutation marks the first two as outdated. New passwords
 * come only in the answer to a creation or a rotation, so the hooks here pass them to
 * revealPasswords themselves. Queries are subscribed only while their screen has focus, so a
 * screen in the background doesn't poll.
 */
import { isFinalStatus } from '@quorvelane/superadmin-db/consoleJobs';
import { useQuery } from '@tanstack/react-query';
import { useIsFocused } from 'expo-router';
import { trpc } from '#/library/api/trpc';
import { userId$ } from '#/library/session/state';
import { queryClient } from '#/library/signedIn/queryClient';
import { useConsoleChange } from '../frame/useConsoleChange';
import { revealPasswords } from './revealedPasswords';

/*
 * How the console reads and changes review sets. While the server works on one that is on the screen, its status is
 * polled.
 */

const { appReview } = trpc.platform;
export const APP_REVIEW_QUERY_KEY = ['platform', 'appReview'] as const;
const LIST_KEY = [...APP_REVIEW_QUERY_KEY, 'list'] as const;
const SET_KEY = [...APP_REVIEW_QUERY_KEY, 'set'] as const;
const POLL_MS = 2000;

export const useAppReviewSets = () =>
  useQuery({
    queryKey: LIST_KEY,
    queryFn: () => appReview.list.query(),
    subscribed: useIsFocused(),
    // One unfinished set is enough to poll the whole list. Before the first answer there is no
    // data, and so no polling.
    refetchInterval: ({ state: { data } }) => (data?.some(({ status }) => !isFinalStatus(status)) ? POLL_MS : false),
  });

export const useAppReviewSet = (setId: string | undefined) =>
  useQuery({
    queryKey: [...SET_KEY, setId],
    // The empty id only satisfies the type, as the query is disabled without a setId.
    queryFn: () => appReview.get.query({ setId: setId ?? '' }),
    enabled: Boolean(setId),
    retry: false,
    placeholderData: undefined,
    subscribed: useIsFocused(),
    refetchInterval: ({ state: { data } }) => (data && !isFinalStatus(data.status) ? POLL_MS : false),
  });

type PreviewInput = Parameters<typeof appReview.preview.query>[0];

/** A preview of the set that this input would create. It never changes, so each input is requested only once. */
export const useAppReviewPreview = (input: PreviewInput, enabled = true) =>
  useQuery({
    queryKey: [...APP_REVIEW_QUERY_KEY, 'preview', input],
    // The whole input is part of the key, so a changed market or seed leads to a new request, and
    // going back to an earlier input finds the cached answer.
    queryFn: () => appReview.preview.query(input),
    enabled,
    staleTime: Number.POSITIVE_INFINITY,
    subscribed: useIsFocused(),
  });

/**
 * Keys match by their beginning, so SET_KEY covers the sets of all ids. Previews are left out, as
 * no mutation changes them.
 */
const invalidateSets = () =>
  Promise.all([LIST_KEY, SET_KEY].map((queryKey) => queryClient.invalidateQueries({ queryKey })));

/** Reveals passwords, unless the operator who requested them has signed out since. */
const revealTo = (askedBy: string | null, ...revealed: Parameters<typeof revealPasswords>) => {
  // peek reads the current user without subscribing to it.
  if (userId$.peek() === askedBy) revealPasswords(...revealed);
};

export const useCreateAppReviewSet = () =>
  useConsoleChange(async (input: Parameters<typeof appReview.createSet.mutate>[0]) => {
    // Has to be read before the await. Afterwards it would be the user of that moment, and the
    // check in revealTo would always pass.
    const askedBy = userId$.peek();
    const created = await appReview.createSet.mutate(input);
    // Turns the list into an object by slot: slot 1 with password x becomes { 1: x }.
    const passwords = created.slots.map(({ slot, password }) => [slot, password] as const);
    revealTo(askedBy, created.setId, Object.fromEntries(passwords));
    return created;
  }, invalidateSets);

export const useRotateAppReviewPassword = () =>
  useConsoleChange(async (input: Parameters<typeof appReview.rotatePassword.mutate>[0]) => {
    const askedBy = userId$.peek();
    const rotated = await appReview.rotatePassword.mutate(input);
    // Names only the slot that changed. This also happens when some accounts failed, as the others
    // already have the new password.
    revealTo(askedBy, input.setId, { [input.slot]: rotated.password });
    return rotated;
  }, invalidateSets);

export const useRevokeAppReviewSet = () =>
  useConsoleChange(
    (input: Parameters<typeof appReview.revoke.mutate>[0]) => appReview.revoke.mutate(input),
    invalidateSets,
  );
